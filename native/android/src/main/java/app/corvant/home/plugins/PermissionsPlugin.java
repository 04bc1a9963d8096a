package app.corvant.home.plugins;

import android.Manifest;
import android.content.ActivityNotFoundException;
import android.content.Intent;
import android.net.Uri;
import android.provider.Settings;
import androidx.core.app.NotificationManagerCompat;
import androidx.core.content.ContextCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;
import com.getcapacitor.annotation.PermissionCallback;
import java.util.ArrayList;
import java.util.List;
import org.json.JSONException;

@CapacitorPlugin(
    name = "Permissions",
    permissions = {
        @Permission(alias = Manifest.permission.CAMERA, strings = Manifest.permission.CAMERA),
        @Permission(alias = Manifest.permission.RECORD_AUDIO, strings = Manifest.permission.RECORD_AUDIO),
        @Permission(alias = Manifest.permission.WRITE_EXTERNAL_STORAGE, strings = Manifest.permission.WRITE_EXTERNAL_STORAGE),
        @Permission(
            alias = Manifest.permission.ACCESS_FINE_LOCATION,
            // Android lets the user choose between the two, and ignores a question for the finer one alone.
            strings = { Manifest.permission.ACCESS_FINE_LOCATION, Manifest.permission.ACCESS_COARSE_LOCATION }
        ),
        @Permission(alias = Manifest.permission.BLUETOOTH_SCAN, strings = Manifest.permission.BLUETOOTH_SCAN),
        @Permission(alias = Manifest.permission.BLUETOOTH_CONNECT, strings = Manifest.permission.BLUETOOTH_CONNECT),
        @Permission(alias = PermissionsPlugin.NOTIFICATIONS, strings = Manifest.permission.POST_NOTIFICATIONS)
    }
)
public class PermissionsPlugin extends Plugin {

    static final String NOTIFICATIONS = "notifications";

    @PluginMethod
    public void check(PluginCall call) {
        tell(call, isGranted(call.getString("permission", "")));
    }

    @PluginMethod
    public void request(PluginCall call) {
        List<String> missing = missing(call);
        if (missing.isEmpty()) tell(call, true);
        else requestPermissionForAliases(missing.toArray(new String[0]), call, "onAnswer");
    }

    @PermissionCallback
    private void onAnswer(PluginCall call) {
        tell(call, missing(call).isEmpty());
    }

    @PluginMethod
    public void openOverlaySettings(PluginCall call) {
        Uri app = Uri.fromParts("package", getContext().getPackageName(), null);
        try {
            getActivity().startActivity(new Intent(Settings.ACTION_MANAGE_OVERLAY_PERMISSION, app));
            call.resolve();
        } catch (ActivityNotFoundException error) {
            call.reject("This phone has no such page");
        }
    }

    private List<String> missing(PluginCall call) {
        List<String> missing = new ArrayList<>();
        try {
            for (String permission : call.getArray("permissions").<String>toList()) {
                if (!isGranted(permission)) missing.add(permission);
            }
        } catch (JSONException error) {
            throw new IllegalArgumentException(error);
        }
        return missing;
    }

    private boolean isGranted(String permission) {
        if (permission.equals(Manifest.permission.SYSTEM_ALERT_WINDOW)) return Settings.canDrawOverlays(getContext());
        // The user can also switch them off in the settings; before Android 13 only there.
        if (permission.equals(NOTIFICATIONS)) return NotificationManagerCompat.from(getContext()).areNotificationsEnabled();
        return ContextCompat.checkSelfPermission(getContext(), permission) == 0;
    }

    private static void tell(PluginCall call, boolean granted) {
        call.resolve(new JSObject().put("granted", granted));
    }
}
