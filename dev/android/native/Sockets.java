package com.brimel.pos;

import com.facebook.react.bridge.Arguments;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;
import com.facebook.react.bridge.WritableMap;
import java.io.IOException;
import java.net.InetSocketAddress;
import java.net.ServerSocket;
import java.net.Socket;
import java.util.Map;
import java.util.UUID;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.atomic.AtomicInteger;

/**
 * Lines to the printers, card terminals, phones and handhelds of the house. The app numbers what it opens, and hears
 * events.
 */
public class Sockets extends ReactContextBaseJavaModule {
    private static final String NAME = "Sockets";

    private final Map<Integer, Connection> connections = new ConcurrentHashMap<>();
    private final Map<Integer, ServerSocket> servers = new ConcurrentHashMap<>();
    /** The app counts up from 1 and callers are counted down from -1, so no two share a number. */
    private final AtomicInteger lastCaller = new AtomicInteger();
    private final HouseNetwork house;
    private volatile boolean isGone;

    Sockets(ReactApplicationContext context) {
        super(context);
        house = new HouseNetwork(context);
    }

    @Override
    public String getName() {
        return NAME;
    }

    @ReactMethod
    public void connect(int id, String host, int port, int limitMs) {
        begin(id, new TcpLine(new Socket(), plain -> reach(plain, host, port, limitMs)));
    }

    /** The certificate is the fingerprint of the one that the device is known by; empty before anybody has met it. */
    @ReactMethod
    public void connectSelfSigned(int id, String host, int port, int limitMs, String certificate) {
        SelfSigned device = new SelfSigned(certificate, shown -> tell(id, "stranger", shown));
        begin(id, new TcpLine(new Socket(), plain ->
                device.talkThrough(reach(plain, host, port, limitMs), host, port, limitMs)));
    }

    private Socket reach(Socket plain, String host, int port, int limitMs) throws IOException {
        InetSocketAddress address = new InetSocketAddress(host, port);
        house.lead(plain, address.getAddress());
        plain.connect(address, limitMs);
        return plain;
    }

    /** To a service of a paired device. */
    @ReactMethod
    public void connectBluetooth(int id, String address, String service) {
        begin(id, new BluetoothLine(address, UUID.fromString(service)));
    }

    @ReactMethod
    public void write(int id, String base64) {
        Connection connection = connections.get(id);
        if (connection != null) connection.write(base64);
    }

    @ReactMethod
    public void end(int id) {
        Connection connection = connections.get(id);
        if (connection != null) connection.end();
    }

    @ReactMethod
    public void destroy(int id) {
        Connection connection = connections.get(id);
        if (connection != null) connection.destroy();
    }

    @ReactMethod
    public void listen(int id, int port) {
        try {
            ServerSocket server = new ServerSocket();
            servers.put(id, server);
            Threads.POOL.execute(() -> greetCallers(id, server, port));
        } catch (IOException refused) {
            tell(id, "failed", Connection.messageOf(refused));
            tell(id, "closed", null);
        }
    }

    /** Who is connected stays. */
    @ReactMethod
    public void stopListening(int id) {
        ServerSocket server = servers.remove(id);
        if (server != null) close(server);
    }

    private void greetCallers(int id, ServerSocket server, int port) {
        try {
            server.setReuseAddress(true);
            server.bind(new InetSocketAddress("0.0.0.0", port));
            tell(id, "listening", String.valueOf(server.getLocalPort()));
            while (true) {
                Socket caller = server.accept();
                int callerId = lastCaller.decrementAndGet();
                tell(id, "called", String.valueOf(callerId));
                begin(callerId, new TcpLine(caller, plain -> plain));
            }
        } catch (Exception ended) {
            close(server);
            // Whoever stops listening has taken the server away first.
            if (servers.remove(id) != null) tell(id, "failed", Connection.messageOf(ended));
        }
        tell(id, "closed", null);
    }

    private void begin(int id, Line line) {
        Connection connection = new Connection(line, (event, detail) -> {
            if (event.equals("closed")) connections.remove(id);
            tell(id, event, detail);
        });
        connections.put(id, connection);
        Threads.POOL.execute(connection);
    }

    private void tell(int id, String event, String detail) {
        ReactApplicationContext app = getReactApplicationContext();
        if (isGone || !app.hasActiveReactInstance()) return;
        WritableMap news = Arguments.createMap();
        news.putInt("id", id);
        news.putString("event", event);
        news.putString("detail", detail);
        app.emitDeviceEvent(NAME, news);
    }

    /** The app's scripts start anew, and nobody hears these any more. */
    @Override
    public void invalidate() {
        isGone = true;
        servers.values().forEach(Sockets::close);
        connections.values().forEach(Connection::destroy);
        super.invalidate();
    }

    private static void close(ServerSocket server) {
        try {
            server.close();
        } catch (IOException ignored) {
            // It is closed then.
        }
    }
}
