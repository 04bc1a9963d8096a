package app.corvant.home.plugins;

import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;
import java.io.IOException;
import java.util.Iterator;
import org.json.JSONException;

/** Plug-in calls come one after the other, so no write loses the entries of another. */
@CapacitorPlugin(name = "WidgetShare")
public class WidgetSharePlugin extends Plugin {

    private WidgetFile file;

    @Override
    public void load() {
        file = new WidgetFile(new File(getContext().getDataDir(), "widget.info"));
    }

    @PluginMethod
    public void read(PluginCall call) {
        try {
            call.resolve(new JSObject().put("share", stored()));
        } catch (IOException error) {
            call.reject(error.getMessage());
        }
    }

    @PluginMethod
    public void write(PluginCall call) {
        try {
            JSObject share = stored();
            JSObject changes = call.getObject("share", new JSObject());
            for (Iterator<String> names = changes.keys(); names.hasNext(); ) {
                String name = names.next();
                share.put(name, changes.opt(name));
            }
            file.write(share.toString());
            call.resolve();
        } catch (IOException error) {
            call.reject(error.getMessage());
        }
    }

    /** A damaged file counts as an empty one. */
    private JSObject stored() throws IOException {
        try {
            return new JSObject(file.read());
        } catch (JSONException error) {
            return new JSObject();
        }
    }
}
