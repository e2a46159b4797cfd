import android.app.Activity;
import android.app.Application;
import android.content.Context;
import android.os.Bundle;
import android.view.ViewGroup;
import com.brimel.pos.TillPackage;
import com.facebook.react.ReactApplication;
import com.facebook.react.ReactHost;
import com.facebook.react.bridge.JavaOnlyArray;
import com.facebook.react.bridge.NativeModule;
import com.facebook.react.bridge.Promise;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactMethod;
import com.facebook.react.interfaces.TaskInterface;
import com.facebook.react.interfaces.fabric.ReactSurface;
import java.io.BufferedReader;
import java.io.InputStreamReader;
import java.lang.reflect.Method;
import java.net.URLDecoder;

/**
 * The till's native modules outside Android. Each line that comes in is a call: its number, module, method and
 * arguments, with tabs between them. Each line that goes out is an event or the answer to a call.
 */
public class NativeSide {
    private static final class App extends ReactApplicationContext {
        @Override
        public Activity getCurrentActivity() {
            return new Activity() {
                @Override
                public Application getApplication() {
                    return new Screens();
                }
            };
        }

        @Override
        public boolean hasActiveReactInstance() {
            return true;
        }

        @Override
        public void emitDeviceEvent(String name, Object detail) {
            say(name, detail);
        }
    }

    /** Says what is shown on a screen of the guests. */
    private static final class Screens extends Application implements ReactApplication, ReactHost, ReactSurface {
        private String component;

        @Override
        public ReactHost getReactHost() {
            return this;
        }

        @Override
        public ReactSurface createSurface(Context context, String component, Bundle properties) {
            this.component = component;
            return this;
        }

        @Override
        public ViewGroup getView() {
            return new ViewGroup() {};
        }

        @Override
        public TaskInterface<Void> start() {
            say("shown", '"' + component + '"');
            return null;
        }

        @Override
        public TaskInterface<Void> stop() {
            return null;
        }
    }

    /** As React Native's: the first answer counts. */
    private static final class Answer implements Promise {
        private final String call;
        private boolean isGiven;

        Answer(String call) {
            this.call = call;
        }

        @Override
        public void resolve(Object answer) {
            give("resolved", answer);
        }

        @Override
        public void reject(String code, String message) {
            reject(code, message, null);
        }

        @Override
        public void reject(String code, String message, Throwable reason) {
            give("rejected", '"' + message + '"');
        }

        private void give(String kind, Object answer) {
            if (!isGiven) say(kind, "[" + call + "," + answer + "]");
            isGiven = true;
        }
    }

    private static synchronized void say(String kind, Object json) {
        System.out.println(kind + "\t" + json);
    }

    public static void main(String[] none) throws Exception {
        Thread.setDefaultUncaughtExceptionHandler((thread, failure) -> {
            // Android would end the app.
            failure.printStackTrace();
            Runtime.getRuntime().halt(1);
        });
        var modules = new TillPackage().createNativeModules(new App());
        var lines = new BufferedReader(new InputStreamReader(System.in));
        for (String line = lines.readLine(); line != null; line = lines.readLine()) {
            String[] call = line.split("\t", -1);
            if (call[1].equals("threads")) new Answer(call[0]).resolve(Thread.activeCount());
            else for (NativeModule module : modules) if (module.getName().equals(call[1])) run(module, call);
        }
        System.exit(0);
    }

    private static void run(NativeModule module, String[] call) throws Exception {
        for (Method method : module.getClass().getMethods()) {
            if (!method.getName().equals(call[2]) || !method.isAnnotationPresent(ReactMethod.class)) continue;
            Class<?>[] types = method.getParameterTypes();
            Object[] values = new Object[types.length];
            for (int i = 0; i < types.length; i += 1) {
                values[i] = types[i] == Promise.class ? new Answer(call[0]) : read(types[i], call[i + 3]);
            }
            method.invoke(module, values);
        }
    }

    private static Object read(Class<?> type, String text) throws Exception {
        if (type == int.class) return Integer.parseInt(text);
        if (type == boolean.class) return Boolean.parseBoolean(text);
        if (type == String.class) return URLDecoder.decode(text, "UTF-8");
        var numbers = new JavaOnlyArray();
        for (String number : text.split(",")) if (!number.isEmpty()) numbers.pushInt(Integer.parseInt(number));
        return numbers;
    }
}
