package com.brimel.pos;

import java.util.ArrayDeque;
import java.util.Queue;
import java.util.concurrent.Executor;

/** Does one thing after the other, on a thread that is given back as soon as nothing waits. */
final class Turns implements Executor {
    private final Queue<Runnable> waiting = new ArrayDeque<>();
    private boolean isBusy;

    @Override
    public synchronized void execute(Runnable task) {
        waiting.add(task);
        if (isBusy) return;
        isBusy = true;
        Threads.POOL.execute(() -> {
            for (Runnable next = next(); next != null; next = next()) next.run();
        });
    }

    private synchronized Runnable next() {
        Runnable next = waiting.poll();
        isBusy = next != null;
        return next;
    }
}
