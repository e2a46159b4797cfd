package com.brimel.pos;

import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.net.Socket;

final class TcpLine implements Line {
    interface Opening {
        /** Answers the socket to talk through, which may be another one around the plain one. */
        Socket open(Socket plain) throws Exception;
    }

    private final Socket plain;
    private final Opening opening;
    private volatile Socket socket;

    TcpLine(Socket plain, Opening opening) {
        this.plain = plain;
        this.opening = opening;
        socket = plain;
    }

    @Override
    public void open() throws Exception {
        socket = opening.open(plain);
        plain.setTcpNoDelay(true);
        // A handheld whose battery is empty says no goodbye.
        plain.setKeepAlive(true);
    }

    @Override
    public InputStream input() throws IOException {
        return socket.getInputStream();
    }

    @Override
    public OutputStream output() throws IOException {
        return socket.getOutputStream();
    }

    @Override
    public void endOutput() throws IOException {
        if (!socket.isOutputShutdown()) socket.shutdownOutput();
    }

    @Override
    public void close() throws IOException {
        // The one around it would wait for its turn to say goodbye.
        plain.close();
        socket.close();
    }
}
