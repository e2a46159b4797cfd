package android.net;

import java.util.Collections;
import java.util.List;

public final class LinkProperties {
    private final RouteInfo route;

    LinkProperties(RouteInfo route) {
        this.route = route;
    }

    public List<RouteInfo> getRoutes() {
        return Collections.singletonList(route);
    }
}
