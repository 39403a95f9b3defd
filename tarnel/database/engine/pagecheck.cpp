#include "tarnel/database/engine/pagecheck.h"

#include "common/core/files.h"
#include "tarnel/database/engine/connection.h"

#include <QFile>
#include <QtEndian>
#include <array>
#include <cerrno>
#include <cstring>
#include <memory>
#include <openssl/core_names.h>
#include <openssl/evp.h>

namespace tarnel
{

namespace
{

// The file format that the connection asks of the engine. A page ends with its initialisation vector, its
// HMAC and 12 unused bytes; the first one starts with the salt of the base.
constexpr qsizetype pageSize = 1024;
constexpr qsizetype saltSize = 16;
constexpr qsizetype macSize = 20;
constexpr qsizetype macPlace = pageSize - 12 - macSize;
constexpr quint32 unusedPage = 0x40000000 / pageSize + 1; // the engine locks bytes here, and never writes any
constexpr qsizetype pagesAtOnce = 1024;

using Key = std::array<uchar, 32>;

template <class Secret> Key deriveKey(const Secret &secret, const QByteArray &salt, int rounds)
{
    Key key;
    PKCS5_PBKDF2_HMAC_SHA1(reinterpret_cast<const char *>(secret.data()), int(secret.size()),
        reinterpret_cast<const uchar *>(salt.data()), int(salt.size()), rounds, int(key.size()), key.data());
    return key;
}

class PageMac
{
public:
    PageMac(const QString &password, QByteArray salt)
    {
        const Key pageKey = deriveKey(password.toUtf8(), salt, 64'000);
        for (char &byte : salt)
            byte ^= 0x3a;
        const Key key = deriveKey(pageKey, salt, 2);
        char digest[] = "SHA1";
        const OSSL_PARAM parameters[]
            = { OSSL_PARAM_construct_utf8_string(OSSL_MAC_PARAM_DIGEST, digest, 0), OSSL_PARAM_END };
        EVP_MAC_init(m_context.get(), key.data(), key.size(), parameters);
    }

    // The HMAC is that of the page's content, its vector and its number.
    bool fits(const char *page, quint32 number)
    {
        const qsizetype start = number == 1 ? saltSize : 0;
        const quint32 storedNumber = qToLittleEndian(number);
        std::array<uchar, macSize> mac;
        size_t length = 0;
        EVP_MAC_init(m_context.get(), nullptr, 0, nullptr);
        EVP_MAC_update(
            m_context.get(), reinterpret_cast<const uchar *>(page + start), size_t(macPlace - start));
        EVP_MAC_update(m_context.get(), reinterpret_cast<const uchar *>(&storedNumber), sizeof storedNumber);
        return EVP_MAC_final(m_context.get(), mac.data(), &length, mac.size()) == 1
            && std::memcmp(mac.data(), page + macPlace, macSize) == 0;
    }

private:
    const std::unique_ptr<EVP_MAC, decltype(&EVP_MAC_free)> m_hmac{ EVP_MAC_fetch(nullptr, "HMAC", nullptr),
        EVP_MAC_free };
    const std::unique_ptr<EVP_MAC_CTX, decltype(&EVP_MAC_CTX_free)> m_context{ EVP_MAC_CTX_new(m_hmac.get()),
        EVP_MAC_CTX_free };
};

} // namespace

bool hasIntactPages(const QString &path, const QString &password)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
        throw DatabaseError{ frenchReason(errno) };
    PageMac mac(password, file.read(saltSize));
    file.seek(0);
    quint32 number = 0;
    while (true) {
        const QByteArray pages = file.read(pagesAtOnce * pageSize);
        if (file.error() != QFileDevice::NoError)
            throw DatabaseError{ frenchReason(errno) };
        if (pages.isEmpty())
            return number > 0;
        if (pages.size() % pageSize != 0)
            return false;
        for (qsizetype page = 0; page < pages.size(); page += pageSize)
            if (++number != unusedPage && !mac.fits(pages.constData() + page, number))
                return false;
    }
}

} // namespace tarnel
