package com.brimel.pos;

import android.bluetooth.BluetoothAdapter;
import android.bluetooth.BluetoothDevice;
import android.bluetooth.BluetoothSocket;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.util.UUID;

/** To a service of a paired device: a printer's paper, or a phone's calls. */
final class BluetoothLine implements Line {
    private static final UUID SERIAL_PORT = UUID.fromString("00001101-0000-1000-8000-00805f9b34fb");
    private static final int FIRST_CHANNEL = 1;

    private final String address;
    private final UUID service;
    private volatile BluetoothSocket socket;
    private volatile boolean isClosed;

    BluetoothLine(String address, UUID service) {
        this.address = address;
        this.service = service;
    }

    @Override
    public void open() throws Exception {
        BluetoothDevice device = BluetoothAdapter.getDefaultAdapter().getRemoteDevice(address);
        try {
            connect(device.createRfcommSocketToServiceRecord(service));
        } catch (IOException unlisted) {
            if (!service.equals(SERIAL_PORT)) throw unlisted;
            // Simple printers don't say where they listen, and Android has no official way to just try.
            Object first = device.getClass().getMethod("createRfcommSocket", int.class).invoke(device, FIRST_CHANNEL);
            connect((BluetoothSocket) first);
        }
    }

    private void connect(BluetoothSocket next) throws IOException {
        BluetoothSocket last = socket;
        socket = next;
        if (last != null) last.close();
        if (isClosed) next.close();
        next.connect();
    }

    @Override
    public InputStream input() throws IOException {
        return socket.getInputStream();
    }

    @Override
    public OutputStream output() throws IOException {
        return socket.getOutputStream();
    }

    /** Bluetooth ends both ways at once, and an answer may still come. */
    @Override
    public void endOutput() {}

    @Override
    public void close() throws IOException {
        isClosed = true;
        if (socket != null) socket.close();
    }
}
