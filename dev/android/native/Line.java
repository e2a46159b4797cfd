package com.brimel.pos;

import java.io.Closeable;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;

/** Bytes to a device and back, whatever they travel through. Closing it wakes whoever waits in it. */
interface Line extends Closeable {
    /** Waits until the device is there. */
    void open() throws Exception;

    InputStream input() throws IOException;

    OutputStream output() throws IOException;

    /** Tells the device that nothing more comes, where it can be told. */
    void endOutput() throws IOException;
}
