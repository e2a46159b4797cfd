package com.brimel.pos;

import android.util.Base64;
import java.io.IOException;
import java.io.InputStream;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.TimeUnit;

/**
 * One connection, from either side. Whatever goes wrong is an event, and "closed" is the last one: it comes when every
 * write has had its answer, and nothing of the connection is left by then.
 */
final class Connection implements Runnable {
    interface Events {
        void tell(String event, String detail);
    }

    private static final int CHUNK = 16 * 1024;
    /** For a device that takes nothing any more. */
    private static final int FAREWELL_MS = 500;

    private final Line line;
    private final Turns writes = new Turns();
    private final Events events;
    private volatile boolean isGivenUp;
    private volatile boolean hasHeardAll;
    private boolean isOver;
    private volatile Exception failure;

    Connection(Line line, Events events) {
        this.line = line;
        this.events = events;
    }

    /** Listens until the other side has nothing more to say, which the app answers with "end". */
    @Override
    public void run() {
        try {
            line.open();
            events.tell("connected", null);
            InputStream heard = line.input();
            byte[] chunk = new byte[CHUNK];
            for (int length = heard.read(chunk); length >= 0; length = heard.read(chunk)) {
                events.tell("received", Base64.encodeToString(chunk, 0, length, Base64.NO_WRAP));
            }
            hasHeardAll = true;
            events.tell("ended", null);
        } catch (Exception broken) {
            fail(broken);
            writes.execute(this::leave);
        }
    }

    void write(String base64) {
        writes.execute(() -> {
            try {
                line.output().write(Base64.decode(base64, Base64.DEFAULT));
                events.tell("written", null);
            } catch (Exception broken) {
                events.tell("written", messageOf(broken));
                fail(broken);
            }
        });
    }

    /** Nothing more to send. */
    void end() {
        writes.execute(() -> {
            try {
                if (hasHeardAll) leave();
                else line.endOutput();
            } catch (Exception broken) {
                fail(broken);
            }
        });
    }

    /** Wakes whoever waits for the other side, even while it connects. What was said before still goes out. */
    void destroy() {
        isGivenUp = true;
        CountDownLatch said = new CountDownLatch(1);
        writes.execute(said::countDown);
        Threads.POOL.execute(() -> {
            try {
                said.await(FAREWELL_MS, TimeUnit.MILLISECONDS);
            } catch (InterruptedException ignored) {
                // Nothing waits longer then.
            }
            close();
        });
    }

    private synchronized void fail(Exception reason) {
        if (failure == null) failure = reason;
        close();
    }

    private void leave() {
        if (isOver) return;
        isOver = true;
        close();
        if (failure != null && !isGivenUp) events.tell("failed", messageOf(failure));
        events.tell("closed", null);
    }

    private void close() {
        try {
            line.close();
        } catch (IOException ignored) {
            // It is closed then.
        }
    }

    static String messageOf(Exception failure) {
        return failure.getMessage() == null ? failure.toString() : failure.getMessage();
    }
}
