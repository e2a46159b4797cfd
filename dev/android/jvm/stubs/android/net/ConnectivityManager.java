package android.net;

/** Of a device in a house without internet: what isn't next door goes through its SIM, which comes first. */
public class ConnectivityManager {
    private final Network sim = new Network("127.0.0.3");
    private final Network house = new Network("127.0.0.2");

    public Network[] getAllNetworks() {
        return new Network[] {sim, house};
    }

    public LinkProperties getLinkProperties(Network network) {
        return new LinkProperties(new RouteInfo(network == sim));
    }
}
