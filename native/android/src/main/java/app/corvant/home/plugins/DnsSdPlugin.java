package app.corvant.home.plugins;

import android.content.Context;
import android.net.wifi.WifiManager;
import com.getcapacitor.JSArray;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.net.InetAddress;
import java.util.Collections;
import javax.jmdns.ServiceInfo;

/** Tells of the services that announce themselves on the local network. */
@CapacitorPlugin(name = "DnsSd")
public class DnsSdPlugin extends Plugin {

    /** Without it, some phones don't hear announcements. */
    private WifiManager.MulticastLock ear;
    private ServiceSearch search;
    private PluginCall searcher;

    @Override
    public void load() {
        WifiManager wifi = (WifiManager) getContext().getApplicationContext().getSystemService(Context.WIFI_SERVICE);
        ear = wifi.createMulticastLock("DnsSd");
        ear.setReferenceCounted(false);
    }

    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public synchronized void watch(PluginCall call) {
        end();
        call.setKeepAlive(true);
        searcher = call;
        ear.acquire();
        search = new ServiceSearch(call.getString("type", "") + "local.", new Teller(call));
        search.start();
    }

    @PluginMethod
    public void unwatch(PluginCall call) {
        end();
        call.resolve();
    }

    @Override
    protected void handleOnDestroy() {
        end();
    }

    private synchronized void end() {
        if (search == null) return;
        search.end();
        search = null;
        ear.release();
        // The last answer is empty, and frees the page's callback.
        searcher.setKeepAlive(false);
        searcher.resolve();
    }

    private static final class Teller implements ServiceSearch.Hearer {

        private final PluginCall call;

        Teller(PluginCall call) {
            this.call = call;
        }

        @Override
        public void onService(String action, ServiceInfo service) {
            JSArray addresses = new JSArray();
            for (InetAddress address : service.getInet4Addresses()) addresses.put(address.getHostAddress());
            JSObject record = new JSObject();
            for (String name : Collections.list(service.getPropertyNames())) record.put(name, service.getPropertyString(name));
            JSObject about = new JSObject().put("name", service.getName()).put("ipv4Addresses", addresses).put("txtRecord", record);
            call.resolve(new JSObject().put("action", action).put("service", about));
        }

        @Override
        public void onFailure(Exception error) {
            call.reject("The search failed: " + error.getMessage());
        }
    }
}
