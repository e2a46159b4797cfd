package com.brimel.pos;

import com.facebook.react.bridge.Arguments;
import com.facebook.react.bridge.Promise;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;
import com.facebook.react.bridge.ReadableArray;
import com.facebook.react.bridge.WritableArray;
import java.io.IOException;

/** The serial port of a till with a printer built in. */
public class CustomSerial extends ReactContextBaseJavaModule {
    private static final int CLOSED = -1;
    /** A wait is cut into such pieces: one left behind by a till that starts anew would take its answers. */
    private static final int PATIENCE_MS = 100;

    /** Never the thread that all modules share: a report prints for a minute. */
    private final Turns line = new Turns();
    private int port = CLOSED;
    private volatile boolean isGone;

    CustomSerial(ReactApplicationContext context) {
        super(context);
    }

    /** Raw bytes, eight at a time with one stop bit. */
    private static native int openPort(String path, int baud) throws IOException;

    private static native void writePort(int port, byte[] bytes) throws IOException;

    /** What has come within the limit; empty when nothing has. */
    private static native byte[] readPort(int port, int limitMs) throws IOException;

    private static native void closePort(int port);

    private interface Task {
        Object run() throws IOException;
    }

    private void answer(Promise promise, Task task) {
        line.execute(() -> {
            try {
                promise.resolve(task.run());
            } catch (Exception | LinkageError failure) {
                promise.reject("serial", failure.getMessage(), failure);
            }
        });
    }

    @Override
    public String getName() {
        return "CustomSerial";
    }

    @ReactMethod
    public void open(String path, int baud, Promise promise) {
        answer(promise, () -> {
            hangUp();
            System.loadLibrary("serial");
            port = openPort(path, baud);
            return null;
        });
    }

    @ReactMethod
    public void write(ReadableArray numbers, Promise promise) {
        byte[] bytes = new byte[numbers.size()];
        for (int i = 0; i < bytes.length; i += 1) bytes[i] = (byte) numbers.getInt(i);
        answer(promise, () -> {
            writePort(port, bytes);
            return null;
        });
    }

    @ReactMethod
    public void read(int limitMs, Promise promise) {
        answer(promise, () -> {
            byte[] bytes = readPort(port, Math.min(limitMs, PATIENCE_MS));
            for (int left = limitMs - PATIENCE_MS; bytes.length == 0 && left > 0 && !isGone; left -= PATIENCE_MS) {
                bytes = readPort(port, Math.min(left, PATIENCE_MS));
            }
            WritableArray numbers = Arguments.createArray();
            for (byte one : bytes) numbers.pushInt(one & 0xff);
            return numbers;
        });
    }

    @ReactMethod
    public void close(Promise promise) {
        answer(promise, () -> {
            hangUp();
            return null;
        });
    }

    private void hangUp() {
        if (port != CLOSED) closePort(port);
        port = CLOSED;
    }

    @Override
    public void invalidate() {
        isGone = true;
        line.execute(this::hangUp);
        super.invalidate();
    }
}
