package app.corvant.home.plugins;

import android.appwidget.AppWidgetManager;
import android.appwidget.AppWidgetProviderInfo;
import android.content.Intent;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

@CapacitorPlugin(name = "WidgetRefresh")
public class WidgetRefreshPlugin extends Plugin {

    @PluginMethod
    public void refresh(PluginCall call) {
        AppWidgetManager widgets = AppWidgetManager.getInstance(getContext());
        for (AppWidgetProviderInfo kind : widgets.getInstalledProvidersForPackage(getContext().getPackageName(), null)) {
            Intent update = new Intent(AppWidgetManager.ACTION_APPWIDGET_UPDATE).setComponent(kind.provider);
            update.putExtra(AppWidgetManager.EXTRA_APPWIDGET_IDS, widgets.getAppWidgetIds(kind.provider));
            getContext().sendBroadcast(update);
        }
        call.resolve();
    }
}
