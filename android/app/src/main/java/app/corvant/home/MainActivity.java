package app.corvant.home;

import android.content.res.Configuration;
import android.view.View;
import androidx.core.graphics.Insets;
import androidx.core.view.ViewCompat;
import androidx.core.view.WindowCompat;
import androidx.core.view.WindowInsetsCompat.Type;
import androidx.core.view.WindowInsetsCompat;
import androidx.core.view.WindowInsetsControllerCompat;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    /** On all versions alike, the page reaches under the status bar, and ends at the other bars. */
    @Override
    protected void load() {
        super.load();
        WindowCompat.setDecorFitsSystemWindows(getWindow(), false);
        // The keyboard's plug-in listens at the content view, where there is room for one listener only.
        View frame = (View) getBridge().getWebView().getParent();
        ViewCompat.setOnApplyWindowInsetsListener(frame, (view, insets) -> {
            Insets bars = insets.getInsets(Type.systemBars() | Type.displayCutout());
            // The page itself makes room for the keyboard, whose height counts from the screen's edge.
            view.setPadding(bars.left, 0, bars.right, insets.isVisible(Type.ime()) ? 0 : bars.bottom);
            return WindowInsetsCompat.CONSUMED;
        });
    }

    /** Capacitor colours the status bar's text anew when the phone is turned: here it keeps the colour that the page gave it. */
    @Override
    public void onConfigurationChanged(Configuration now) {
        WindowInsetsControllerCompat bars = WindowCompat.getInsetsController(getWindow(), getWindow().getDecorView());
        boolean isTextDark = bars.isAppearanceLightStatusBars();
        super.onConfigurationChanged(now);
        bars.setAppearanceLightStatusBars(isTextDark);
    }
}
