package com.brimel.pos;

import android.os.SystemClock;
import android.provider.Settings;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;

/** The clock that runs from the start of the device, asleep or not, and that nobody can set. */
public class RunningClock extends ReactContextBaseJavaModule {
    RunningClock(ReactApplicationContext context) {
        super(context);
    }

    @Override
    public String getName() {
        return "RunningClock";
    }

    @ReactMethod(isBlockingSynchronousMethod = true)
    public double elapsedRealtime() {
        return SystemClock.elapsedRealtime();
    }

    @ReactMethod(isBlockingSynchronousMethod = true)
    public double bootCount() {
        return Settings.Global.getInt(getReactApplicationContext().getContentResolver(), Settings.Global.BOOT_COUNT, 0);
    }
}
