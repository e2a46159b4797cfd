package android.net.nsd;

import android.net.wifi.WifiManager;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;

/** A house whose tills are heard only when both sides listen, and that refuses the first who asks where one is. */
public final class NsdManager {
    public static final int PROTOCOL_DNS_SD = 1;
    private static final int ALREADY_ACTIVE = 3;

    private final Map<RegistrationListener, NsdServiceInfo> tills = new ConcurrentHashMap<>();
    private boolean isBusy = true;

    public interface RegistrationListener {
        void onServiceRegistered(NsdServiceInfo service);

        void onRegistrationFailed(NsdServiceInfo service, int reason);

        void onServiceUnregistered(NsdServiceInfo service);

        void onUnregistrationFailed(NsdServiceInfo service, int reason);
    }

    public interface DiscoveryListener {
        void onDiscoveryStarted(String type);

        void onDiscoveryStopped(String type);

        void onServiceFound(NsdServiceInfo service);

        void onServiceLost(NsdServiceInfo service);

        void onStartDiscoveryFailed(String type, int reason);

        void onStopDiscoveryFailed(String type, int reason);
    }

    public interface ResolveListener {
        void onServiceResolved(NsdServiceInfo service);

        void onResolveFailed(NsdServiceInfo service, int reason);
    }

    public void registerService(NsdServiceInfo service, int protocol, RegistrationListener listener) {
        tills.put(listener, service);
        listener.onServiceRegistered(service);
    }

    public void unregisterService(RegistrationListener listener) {
        listener.onServiceUnregistered(tills.remove(listener));
    }

    public void discoverServices(String type, int protocol, DiscoveryListener listener) {
        if (WifiManager.listening < 2) return;
        for (NsdServiceInfo till : tills.values()) if (till.type.equals(type)) listener.onServiceFound(till);
    }

    public void stopServiceDiscovery(DiscoveryListener listener) {}

    public void resolveService(NsdServiceInfo service, ResolveListener listener) {
        if (isBusy) listener.onResolveFailed(service, ALREADY_ACTIVE);
        else listener.onServiceResolved(service);
        isBusy = false;
    }
}
