package com.brimel.pos;

import com.facebook.react.ReactPackage;
import com.facebook.react.bridge.NativeModule;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.uimanager.ViewManager;
import java.util.Arrays;
import java.util.Collections;
import java.util.List;

/** The native modules that are the till's own. */
public class TillPackage implements ReactPackage {
    @Override
    public List<NativeModule> createNativeModules(ReactApplicationContext app) {
        return Arrays.asList(
                new CustomerDisplay(app),
                new CustomSerial(app),
                new Neighbours(app),
                new RunningClock(app),
                new Sockets(app));
    }

    @Override
    @SuppressWarnings("rawtypes")
    public List<ViewManager> createViewManagers(ReactApplicationContext app) {
        return Collections.emptyList();
    }
}
