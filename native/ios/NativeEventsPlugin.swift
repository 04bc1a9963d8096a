import Capacitor

/// An event is a notification within the app: its name is the event's, its data are the user info.
@objc(NativeEventsPlugin)
public class NativeEventsPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "NativeEventsPlugin"
    public let jsName = "NativeEvents"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "fire", returnType: CAPPluginReturnPromise)
    ]
    private var heard: Set<String> = []

    @objc func fire(_ call: CAPPluginCall) {
        let event = Notification.Name(call.getString("event") ?? "")
        NotificationCenter.default.post(name: event, object: nil, userInfo: call.getObject("data"))
        call.resolve()
    }

    @objc override public func addListener(_ call: CAPPluginCall) {
        super.addListener(call)
        guard let event = call.getString("eventName"), heard.insert(event).inserted else { return }
        NotificationCenter.default.addObserver(
            self, selector: #selector(tell), name: Notification.Name(event), object: nil)
    }

    @objc private func tell(_ notification: Notification) {
        let data = notification.userInfo as? [String: Any]
        notifyListeners(notification.name.rawValue, data: data ?? [:])
    }
}
