package android.net;

import java.io.IOException;
import java.net.InetSocketAddress;
import java.net.Socket;

/** Has an address of its own on this machine, by which the other side knows the way that was taken. */
public class Network {
    private final String address;

    Network(String address) {
        this.address = address;
    }

    public void bindSocket(Socket socket) throws IOException {
        socket.setReuseAddress(true);
        socket.bind(new InetSocketAddress(address, 0));
    }
}
