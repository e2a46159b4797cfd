package android.bluetooth;

import java.io.IOException;
import java.util.UUID;

/** Lies on the desk: "127.0.0.1:5100" stands for its address. */
public final class BluetoothDevice {
    private final String address;

    BluetoothDevice(String address) {
        this.address = address;
    }

    public BluetoothSocket createRfcommSocketToServiceRecord(UUID service) throws IOException {
        return new BluetoothSocket(address);
    }
}
