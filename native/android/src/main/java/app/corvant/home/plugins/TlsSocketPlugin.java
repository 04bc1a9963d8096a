package app.corvant.home.plugins;

import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.IOException;

@CapacitorPlugin(name = "TlsSocket")
public class TlsSocketPlugin extends Plugin {

    private final TlsSockets sockets = new TlsSockets();

    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public void open(PluginCall call) {
        call.setKeepAlive(true);
        sockets.open(
            call.getCallbackId(),
            call.getString("url", ""),
            call.getString("serialNo", ""),
            call.getString("certificate", ""),
            call.getString("password", ""),
            call.getString("authority", ""),
            (type, text, code) -> {
                if (type.equals("close")) call.setKeepAlive(false);
                call.resolve(new JSObject().put("type", type).put("text", text).put("code", (Object) code));
            }
        );
    }

    @PluginMethod
    public void send(PluginCall call) {
        try {
            sockets.send(call.getString("id", ""), call.getString("text", ""));
            call.resolve();
        } catch (IOException error) {
            call.reject(error.getMessage());
        }
    }

    @PluginMethod
    public void close(PluginCall call) {
        sockets.close(call.getString("id", ""));
        call.resolve();
    }

    @Override
    protected void handleOnDestroy() {
        sockets.closeAll();
    }
}
