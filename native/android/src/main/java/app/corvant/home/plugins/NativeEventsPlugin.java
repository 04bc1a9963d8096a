package app.corvant.home.plugins;

import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import android.os.Bundle;
import androidx.core.content.ContextCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.util.HashSet;
import java.util.Iterator;
import java.util.Set;

/** An event is a broadcast within the app: its name is the action, its data are the extras. */
@CapacitorPlugin(name = "NativeEvents")
public class NativeEventsPlugin extends Plugin {

    private final Set<String> heard = new HashSet<>();

    private final BroadcastReceiver receiver = new BroadcastReceiver() {
        @Override
        public void onReceive(Context context, Intent intent) {
            JSObject data = new JSObject();
            Bundle extras = intent.getExtras();
            if (extras != null) for (String name : extras.keySet()) data.put(name, extras.get(name));
            notifyListeners(intent.getAction(), data);
        }
    };

    @PluginMethod
    public void fire(PluginCall call) {
        Intent event = new Intent(call.getString("event")).setPackage(getContext().getPackageName());
        JSObject data = call.getObject("data", new JSObject());
        for (Iterator<String> names = data.keys(); names.hasNext(); ) {
            String name = names.next();
            event.putExtra(name, data.optString(name));
        }
        getContext().sendBroadcast(event);
        call.resolve();
    }

    @Override
    @PluginMethod(returnType = PluginMethod.RETURN_NONE)
    public void addListener(PluginCall call) {
        super.addListener(call);
        String event = call.getString("eventName");
        if (event == null || !heard.add(event)) return;
        ContextCompat.registerReceiver(getContext(), receiver, new IntentFilter(event), ContextCompat.RECEIVER_NOT_EXPORTED);
    }

    @Override
    protected void handleOnDestroy() {
        if (!heard.isEmpty()) getContext().unregisterReceiver(receiver);
    }
}
