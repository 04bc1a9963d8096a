package app.corvant.home.plugins;

import android.content.pm.PackageInfo;
import android.content.pm.PackageManager;
import android.content.pm.Signature;
import android.net.Uri;
import com.getcapacitor.JSArray;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.math.BigInteger;
import java.security.MessageDigest;
import java.security.NoSuchAlgorithmException;

@CapacitorPlugin(name = "AppPackage")
public class AppPackagePlugin extends Plugin {

    /** Android 9 reads the newer kind of signers from an installed app only, so both are asked for the older. */
    private static final int WHAT = PackageManager.GET_SIGNATURES;

    @PluginMethod
    public void describe(PluginCall call) {
        String path = call.getString("path");
        PackageManager manager = getContext().getPackageManager();
        try {
            PackageInfo info = path == null
                ? manager.getPackageInfo(getContext().getPackageName(), WHAT)
                : manager.getPackageArchiveInfo(Uri.parse(path).getPath(), WHAT);
            if (info == null || info.signatures == null) {
                call.reject("Not a signed package");
                return;
            }
            JSArray signers = new JSArray();
            for (Signature signer : info.signatures) signers.put(fingerprint(signer.toByteArray()));
            call.resolve(new JSObject().put("packageId", info.packageName).put("signers", signers));
        } catch (PackageManager.NameNotFoundException | NoSuchAlgorithmException error) {
            call.reject(error.getMessage());
        }
    }

    private static String fingerprint(byte[] certificate) throws NoSuchAlgorithmException {
        return String.format("%064x", new BigInteger(1, MessageDigest.getInstance("SHA-256").digest(certificate)));
    }
}
