import Capacitor
import Foundation

@objc(TlsSocketPlugin)
public class TlsSocketPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "TlsSocketPlugin"
    public let jsName = "TlsSocket"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "open", returnType: CAPPluginReturnCallback),
        CAPPluginMethod(name: "send", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "close", returnType: CAPPluginReturnPromise)
    ]
    /// Touched on the main queue only.
    private var sockets: [String: TlsSocket] = [:]

    @objc func open(_ call: CAPPluginCall) {
        call.keepAlive = true
        let socket = TlsSocket { [weak self] type, more in
            if type == "close" { call.keepAlive = false }
            call.resolve(more.merging(["type": type]) { _, type in type })
            if type != "close" { return }
            DispatchQueue.main.async {
                self?.sockets[call.callbackId] = nil
                self?.bridge?.releaseCall(call)
            }
        }
        DispatchQueue.main.async {
            self.sockets[call.callbackId] = socket
            socket.open(
                url: call.getString("url") ?? "", serialNo: call.getString("serialNo") ?? "",
                certificate: call.getString("certificate") ?? "", password: call.getString("password") ?? "",
                authority: call.getString("authority") ?? "")
        }
    }

    @objc func send(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            guard let socket = self.sockets[call.getString("id") ?? ""] else {
                return call.reject("The socket is closed")
            }
            socket.send(call.getString("text") ?? "") { error in
                if let error = error { call.reject(error.localizedDescription) } else { call.resolve() }
            }
        }
    }

    @objc func close(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            self.sockets[call.getString("id") ?? ""]?.close()
            call.resolve()
        }
    }
}
