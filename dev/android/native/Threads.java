package com.brimel.pos;

import java.util.concurrent.Executor;
import java.util.concurrent.SynchronousQueue;
import java.util.concurrent.ThreadPoolExecutor;
import java.util.concurrent.TimeUnit;

/** For all that waits: one for each who waits at the moment, so nobody holds up another, and none that is left over. */
final class Threads {
    private static final int IDLE_SECONDS = 5;

    static final Executor POOL =
            new ThreadPoolExecutor(0, Integer.MAX_VALUE, IDLE_SECONDS, TimeUnit.SECONDS, new SynchronousQueue<>());

    private Threads() {}
}
