package android.bluetooth;

import java.io.Closeable;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.net.InetSocketAddress;
import java.net.Socket;

public final class BluetoothSocket implements Closeable {
    private final Socket socket = new Socket();
    private final String[] place;

    BluetoothSocket(String address) {
        place = address.split(":");
    }

    public void connect() throws IOException {
        // Little is on its way at any time.
        socket.setSendBufferSize(8192);
        socket.connect(new InetSocketAddress(place[0], Integer.parseInt(place[1])));
    }

    public InputStream getInputStream() throws IOException {
        return socket.getInputStream();
    }

    public OutputStream getOutputStream() throws IOException {
        return socket.getOutputStream();
    }

    @Override
    public void close() throws IOException {
        socket.close();
    }
}
