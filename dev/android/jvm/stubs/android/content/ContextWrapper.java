package android.content;

import android.hardware.display.DisplayManager;
import android.net.ConnectivityManager;
import android.net.nsd.NsdManager;
import android.net.wifi.WifiManager;

public class ContextWrapper extends Context {
    @Override
    public Object getSystemService(String name) {
        switch (name) {
            case CONNECTIVITY_SERVICE:
                return new ConnectivityManager();
            case DISPLAY_SERVICE:
                return new DisplayManager();
            case NSD_SERVICE:
                return new NsdManager();
            default:
                return new WifiManager();
        }
    }

    @Override
    public ContentResolver getContentResolver() {
        return null;
    }
}
