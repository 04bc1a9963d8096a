import Capacitor
import Foundation

/// The entries of the app group that the widgets read.
@objc(WidgetSharePlugin)
public class WidgetSharePlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "WidgetSharePlugin"
    public let jsName = "WidgetShare"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "read", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "write", returnType: CAPPluginReturnPromise)
    ]
    private static let entries = ["token", "tokenType", "refreshToken", "homeId", "gwSerialNo", "clientToken"]

    @objc func read(_ call: CAPPluginCall) {
        guard let store = store(call) else { return }
        var share: [String: Any] = [:]
        for entry in Self.entries { share[entry] = store.string(forKey: entry) }
        call.resolve(["share": share])
    }

    @objc func write(_ call: CAPPluginCall) {
        guard let store = store(call) else { return }
        for (entry, value) in call.getObject("share") ?? [:] {
            store.set(value as? String ?? "", forKey: entry)
        }
        call.resolve()
    }

    private func store(_ call: CAPPluginCall) -> UserDefaults? {
        let store = UserDefaults(suiteName: call.getString("groupId"))
        if store == nil { call.reject("No such app group") }
        return store
    }
}
