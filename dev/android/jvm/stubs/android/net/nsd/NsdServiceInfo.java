package android.net.nsd;

import java.net.InetAddress;
import java.util.List;

public final class NsdServiceInfo {
    String type;
    private String name;
    private int port;

    public void setServiceType(String type) {
        this.type = type;
    }

    public String getServiceName() {
        return name;
    }

    public void setServiceName(String name) {
        this.name = name;
    }

    public int getPort() {
        return port;
    }

    public void setPort(int port) {
        this.port = port;
    }

    public InetAddress getHost() {
        return InetAddress.getLoopbackAddress();
    }

    public List<InetAddress> getHostAddresses() {
        return null;
    }
}
