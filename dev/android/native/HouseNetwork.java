package com.brimel.pos;

import android.content.Context;
import android.net.ConnectivityManager;
import android.net.LinkProperties;
import android.net.Network;
import android.net.RouteInfo;
import java.io.IOException;
import java.net.InetAddress;
import java.net.Socket;

/**
 * The way to the devices of the house. Android sends everything through the network that has the internet: when the
 * house has lost it and the device has a SIM, the printers next door would be looked for in the mobile network.
 */
final class HouseNetwork {
    private final ConnectivityManager networks;

    HouseNetwork(Context context) {
        networks = (ConnectivityManager) context.getSystemService(Context.CONNECTIVITY_SERVICE);
    }

    /** Before the socket connects. An address that no network has next door goes the usual way. */
    void lead(Socket socket, InetAddress address) {
        if (address == null) return;
        for (Network network : networks.getAllNetworks()) {
            if (!isNextDoor(networks.getLinkProperties(network), address)) continue;
            try {
                network.bindSocket(socket);
                return;
            } catch (IOException ignored) {
                // The network has just gone, or isn't for this app.
            }
        }
    }

    private static boolean isNextDoor(LinkProperties link, InetAddress address) {
        if (link == null) return false;
        for (RouteInfo route : link.getRoutes()) {
            if (!route.isDefaultRoute() && route.matches(address)) return true;
        }
        return false;
    }
}
