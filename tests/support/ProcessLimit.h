#pragma once
#include <csignal>
#include <sys/resource.h>

/// A limit on the process for as long as this lives: RLIMIT_NOFILE for one that can open no more files,
/// RLIMIT_FSIZE for a full disk.
struct ProcessLimit
{
    ProcessLimit(int resource, rlim_t most) : resource(resource)
    {
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(resource, &before);
        const rlimit small{most, before.rlim_max};
        setrlimit(resource, &small);
    }
    ~ProcessLimit() { setrlimit(resource, &before); }
    ProcessLimit(const ProcessLimit&) = delete;

    int resource;
    rlimit before;
};
