package com.brimel.pos;

import android.bluetooth.BluetoothDevice;
import android.bluetooth.BluetoothSocket;
import java.io.IOException;
import java.util.Properties;
import java.util.UUID;
import kjd.reactnative.bluetooth.conn.ConnectionConnector;

/** Connects the till to a phone as its hands-free set. What the two say to each other is the app's business. */
public class HandsFreeConnector extends ConnectionConnector {
    /** Under which a phone offers its calls. */
    private static final UUID PHONE = UUID.fromString("0000111f-0000-1000-8000-00805f9b34fb");

    private final BluetoothSocket socket;

    public HandsFreeConnector(BluetoothDevice device, Properties properties) throws IOException {
        super(device, properties);
        socket = device.createRfcommSocketToServiceRecord(PHONE);
    }

    @Override
    protected BluetoothSocket connect(Properties properties) throws IOException {
        try {
            socket.connect();
            return socket;
        } catch (IOException failure) {
            cancel();
            throw failure;
        }
    }

    @Override
    protected void cancel() {
        try {
            socket.close();
        } catch (IOException ignored) {
            // It is closed then.
        }
    }
}
