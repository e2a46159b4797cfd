package com.brimel.pos;

import android.content.Context;
import android.net.nsd.NsdManager;
import android.net.nsd.NsdServiceInfo;
import android.net.wifi.WifiManager;
import android.os.Build;
import com.facebook.react.bridge.Arguments;
import com.facebook.react.bridge.Promise;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;
import com.facebook.react.bridge.WritableMap;
import java.net.Inet4Address;
import java.net.InetAddress;
import java.util.Collections;
import java.util.List;
import java.util.concurrent.ScheduledThreadPoolExecutor;
import java.util.concurrent.TimeUnit;

/** Makes this till known by name in the house's network, and finds others by theirs. */
public class Neighbours extends ReactContextBaseJavaModule {
    private static final int PUBLISHED_WITHIN_MS = 3000;
    private static final int ASK_AGAIN_MS = 200;
    private static final int IDLE_SECONDS = 5;

    private final NsdManager names;
    /**
     * Without it many devices hear only what is meant for them alone, and never who asks the house for a name. Null on a
     * till that has nothing but a cable, and hears everything.
     */
    private final WifiManager.MulticastLock ears;
    /** Everything happens here, one after the other: no promise hears two answers. */
    private final ScheduledThreadPoolExecutor desk = new ScheduledThreadPoolExecutor(1);
    private Publication publication;

    Neighbours(ReactApplicationContext context) {
        super(context);
        names = (NsdManager) context.getSystemService(Context.NSD_SERVICE);
        WifiManager wifi = (WifiManager) context.getSystemService(Context.WIFI_SERVICE);
        ears = wifi == null ? null : wifi.createMulticastLock("neighbours");
        desk.setKeepAliveTime(IDLE_SECONDS, TimeUnit.SECONDS);
        desk.allowCoreThreadTimeOut(true);
    }

    @Override
    public String getName() {
        return "Neighbours";
    }

    @ReactMethod
    public void publish(String type, String name, int port, Promise promise) {
        desk.schedule(() -> promise.resolve(null), PUBLISHED_WITHIN_MS, TimeUnit.MILLISECONDS);
        desk.execute(() -> {
            withdraw();
            NsdServiceInfo till = new NsdServiceInfo();
            till.setServiceType(type);
            till.setServiceName(name);
            till.setPort(port);
            publication = new Publication(promise);
            openEars();
            names.registerService(till, NsdManager.PROTOCOL_DNS_SD, publication);
        });
    }

    @ReactMethod
    public void unpublish() {
        desk.execute(this::withdraw);
    }

    /** Answers null when nobody has answered to the name within the limit. */
    @ReactMethod
    public void resolve(String type, String name, int limitMs, Promise promise) {
        Search search = new Search(name, promise);
        desk.schedule(() -> search.finish(null), limitMs, TimeUnit.MILLISECONDS);
        desk.execute(() -> {
            openEars();
            names.discoverServices(type, NsdManager.PROTOCOL_DNS_SD, search);
        });
    }

    private void openEars() {
        if (ears != null) ears.acquire();
    }

    private void closeEars() {
        if (ears != null) ears.release();
    }

    private void withdraw() {
        if (publication == null) return;
        Publication leaving = publication;
        publication = null;
        closeEars();
        names.unregisterService(leaving);
    }

    @Override
    public void invalidate() {
        unpublish();
        super.invalidate();
    }

    private final class Publication implements NsdManager.RegistrationListener {
        private final Promise promise;

        Publication(Promise promise) {
            this.promise = promise;
        }

        @Override
        public void onServiceRegistered(NsdServiceInfo till) {
            desk.execute(() -> promise.resolve(null));
        }

        @Override
        public void onRegistrationFailed(NsdServiceInfo till, int reason) {
            desk.execute(() -> promise.reject("neighbours", "registration failed: " + reason));
        }

        @Override
        public void onServiceUnregistered(NsdServiceInfo till) {}

        @Override
        public void onUnregistrationFailed(NsdServiceInfo till, int reason) {}
    }

    private final class Search implements NsdManager.DiscoveryListener {
        private final String name;
        private final Promise promise;
        private boolean isOver;

        Search(String name, Promise promise) {
            this.name = name;
            this.promise = promise;
        }

        private void finish(WritableMap place) {
            if (isOver) return;
            isOver = true;
            promise.resolve(place);
            closeEars();
            names.stopServiceDiscovery(this);
        }

        private void askWhere(NsdServiceInfo till) {
            if (isOver) return;
            names.resolveService(till, new NsdManager.ResolveListener() {
                @Override
                public void onServiceResolved(NsdServiceInfo found) {
                    desk.execute(() -> hear(found));
                }

                /** Older devices answer one question at a time, and refuse the others. */
                @Override
                public void onResolveFailed(NsdServiceInfo lost, int reason) {
                    desk.schedule(() -> askWhere(till), ASK_AGAIN_MS, TimeUnit.MILLISECONDS);
                }
            });
        }

        private void hear(NsdServiceInfo found) {
            for (InetAddress address : addressesOf(found)) {
                if (!(address instanceof Inet4Address)) continue;
                WritableMap place = Arguments.createMap();
                place.putString("address", address.getHostAddress());
                place.putInt("port", found.getPort());
                finish(place);
                return;
            }
        }

        @Override
        public void onServiceFound(NsdServiceInfo till) {
            if (till.getServiceName().equals(name)) desk.execute(() -> askWhere(till));
        }

        @Override
        public void onServiceLost(NsdServiceInfo till) {}

        @Override
        public void onDiscoveryStarted(String type) {}

        @Override
        public void onDiscoveryStopped(String type) {}

        @Override
        public void onStartDiscoveryFailed(String type, int reason) {
            desk.execute(() -> finish(null));
        }

        @Override
        public void onStopDiscoveryFailed(String type, int reason) {}
    }

    private static List<InetAddress> addressesOf(NsdServiceInfo found) {
        return Build.VERSION.SDK_INT >= 34 ? found.getHostAddresses() : Collections.singletonList(found.getHost());
    }
}
