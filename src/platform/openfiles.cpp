#include "openfiles.h"

#include <algorithm>

#include <sys/socket.h>

namespace {

constexpr size_t kMostFiles = 2;

/// The files travel beside one byte, as there has to be some content.
struct Message
{
    char byte = 0;
    iovec content{&byte, sizeof(byte)};
    alignas(cmsghdr) char files[CMSG_SPACE(kMostFiles * sizeof(int))] = {};
    msghdr header{nullptr, 0, &content, 1, files, sizeof(files), 0};
};

} // namespace

bool sendOpenFiles(int socket, const QList<int> &files)
{
    Message message;
    cmsghdr *const list = CMSG_FIRSTHDR(&message.header);
    list->cmsg_level = SOL_SOCKET;
    list->cmsg_type = SCM_RIGHTS;
    list->cmsg_len = CMSG_LEN(files.size() * sizeof(int));
    std::ranges::copy(files, reinterpret_cast<int *>(CMSG_DATA(list)));
    message.header.msg_controllen = CMSG_SPACE(files.size() * sizeof(int));
    return sendmsg(socket, &message.header, MSG_DONTWAIT | MSG_NOSIGNAL) > 0;
}

QList<int> receiveOpenFiles(int socket)
{
    Message message;
    if (recvmsg(socket, &message.header, MSG_DONTWAIT | MSG_CMSG_CLOEXEC) <= 0)
        return {};
    const cmsghdr *const list = CMSG_FIRSTHDR(&message.header);
    if (!list)
        return {};
    const auto *const files = reinterpret_cast<const int *>(CMSG_DATA(list));
    return {files, files + (list->cmsg_len - CMSG_LEN(0)) / sizeof(int)};
}
