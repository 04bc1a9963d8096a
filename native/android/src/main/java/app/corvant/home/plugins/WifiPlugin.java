package app.corvant.home.plugins;

import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import android.location.LocationManager;
import android.net.ConnectivityManager;
import android.net.LinkProperties;
import android.net.Network;
import android.net.NetworkCapabilities;
import android.net.NetworkRequest;
import android.net.RouteInfo;
import android.net.wifi.ScanResult;
import android.net.wifi.WifiManager;
import android.net.wifi.WifiNetworkSpecifier;
import android.os.Build;
import androidx.core.content.ContextCompat;
import androidx.core.location.LocationManagerCompat;
import com.getcapacitor.JSArray;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.net.Inet4Address;

@CapacitorPlugin(name = "Wifi")
public class WifiPlugin extends Plugin {

    private static final int JOIN_MS = 60_000;
    private static final int FIND_MS = 3_000;

    private WifiManager wifi;
    private ConnectivityManager connectivity;
    /** Keeps the app on a network that the phone itself doesn't use. */
    private Hold hold;

    private interface Joined {
        void on(LinkProperties link);
    }

    @Override
    public void load() {
        wifi = (WifiManager) getContext().getApplicationContext().getSystemService(Context.WIFI_SERVICE);
        connectivity = (ConnectivityManager) getContext().getSystemService(Context.CONNECTIVITY_SERVICE);
    }

    /** On a hotspot without internet the phone prefers its mobile data, until the app insists on the Wi-Fi. */
    @PluginMethod
    public void getRouterAddress(PluginCall call) {
        Network network = connectivity.getBoundNetworkForProcess();
        if (network == null) network = connectivity.getActiveNetwork();
        NetworkCapabilities about = connectivity.getNetworkCapabilities(network);
        if (about != null && about.hasTransport(NetworkCapabilities.TRANSPORT_WIFI)) {
            tellRouter(connectivity.getLinkProperties(network), call);
        } else use(onWifi().build(), FIND_MS, call, (link) -> tellRouter(link, call));
    }

    @PluginMethod
    public void getConnectedSSID(PluginCall call) {
        String ssid = wifi.getConnectionInfo().getSSID();
        if (ssid == null || ssid.equals(WifiManager.UNKNOWN_SSID)) call.reject("Not on a Wi-Fi network, or without the right to know");
        else call.resolve(new JSObject().put("ssid", ssid.replaceAll("^\"|\"$", "")));
    }

    @PluginMethod
    public void scan(PluginCall call) {
        Scan scan = new Scan(call);
        IntentFilter results = new IntentFilter(WifiManager.SCAN_RESULTS_AVAILABLE_ACTION);
        ContextCompat.registerReceiver(getContext(), scan, results, ContextCompat.RECEIVER_EXPORTED);
        // The system allows four scans in two minutes; what it saw last is still there.
        if (!wifi.startScan()) scan.end();
    }

    @PluginMethod
    public void startScan(PluginCall call) {
        wifi.startScan();
        call.resolve();
    }

    @PluginMethod
    public void getScanResults(PluginCall call) {
        JSArray networks = new JSArray();
        for (ScanResult seen : wifi.getScanResults()) {
            networks.put(new JSObject().put("SSID", seen.SSID).put("frequency", seen.frequency));
        }
        call.resolve(new JSObject().put("networks", networks));
    }

    /** Before Android 10 the user joins by hand. */
    @PluginMethod
    public void connect(PluginCall call) {
        if (Build.VERSION.SDK_INT < Build.VERSION_CODES.Q) {
            call.reject("Android 10 is needed to join a network");
            return;
        }
        String password = call.getString("password", "");
        try {
            WifiNetworkSpecifier.Builder network = new WifiNetworkSpecifier.Builder()
                .setSsid(call.getString("ssid", ""))
                .setIsHiddenSsid(call.getBoolean("hidden", false));
            if (!password.isEmpty()) network.setWpa2Passphrase(password);
            NetworkRequest request = onWifi().setNetworkSpecifier(network.build()).build();
            use(request, JOIN_MS, call, (link) -> call.resolve());
        } catch (IllegalArgumentException | IllegalStateException error) {
            call.reject("No such network can be: " + error.getMessage());
        }
    }

    @PluginMethod
    public void leave(PluginCall call) {
        release(hold);
        call.resolve();
    }

    @PluginMethod
    public void isLocationEnabled(PluginCall call) {
        LocationManager location = (LocationManager) getContext().getSystemService(Context.LOCATION_SERVICE);
        call.resolve(new JSObject().put("enabled", LocationManagerCompat.isLocationEnabled(location)));
    }

    @Override
    protected void handleOnDestroy() {
        release(hold);
    }

    private static NetworkRequest.Builder onWifi() {
        return new NetworkRequest.Builder()
            .addTransportType(NetworkCapabilities.TRANSPORT_WIFI)
            .removeCapability(NetworkCapabilities.NET_CAPABILITY_INTERNET);
    }

    private static void tellRouter(LinkProperties link, PluginCall call) {
        if (link != null) {
            for (RouteInfo route : link.getRoutes()) {
                if (route.isDefaultRoute() && route.getGateway() instanceof Inet4Address) {
                    call.resolve(new JSObject().put("address", route.getGateway().getHostAddress()));
                    return;
                }
            }
        }
        call.reject("The network has no router");
    }

    /** Sends all of the app's traffic through such a network, for as long as it lasts. */
    private synchronized void use(NetworkRequest request, int patience, PluginCall call, Joined joined) {
        release(hold);
        hold = new Hold(call, joined);
        connectivity.requestNetwork(request, hold, patience);
    }

    private synchronized void release(Hold which) {
        if (which == null || which != hold) return;
        hold = null;
        connectivity.bindProcessToNetwork(null);
        connectivity.unregisterNetworkCallback(which);
        if (which.joined != null) which.call.reject("The network was not joined");
    }

    private final class Scan extends BroadcastReceiver {

        private PluginCall call;

        Scan(PluginCall call) {
            this.call = call;
        }

        @Override
        public void onReceive(Context context, Intent intent) {
            end();
        }

        /** Results of another app's scan can come just when the system refuses ours, and nobody may unregister twice. */
        synchronized void end() {
            if (call == null) return;
            getContext().unregisterReceiver(this);
            getScanResults(call);
            call = null;
        }
    }

    private final class Hold extends ConnectivityManager.NetworkCallback {

        private final PluginCall call;
        private Joined joined;

        Hold(PluginCall call, Joined joined) {
            this.call = call;
            this.joined = joined;
        }

        @Override
        public void onAvailable(Network network) {
            if (this == hold) connectivity.bindProcessToNetwork(network);
        }

        /** Follows at once, and again with each change. */
        @Override
        public void onLinkPropertiesChanged(Network network, LinkProperties link) {
            if (joined == null) return;
            joined.on(link);
            joined = null;
        }

        @Override
        public void onLost(Network network) {
            release(this);
        }

        @Override
        public void onUnavailable() {
            release(this);
        }
    }
}
