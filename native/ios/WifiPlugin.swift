import Capacitor
import Network
import NetworkExtension

/// iOS joins no network for the app without asking, and shows none: its user does that in the settings.
@objc(WifiPlugin)
public class WifiPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "WifiPlugin"
    public let jsName = "Wifi"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "getRouterAddress", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "getConnectedSSID", returnType: CAPPluginReturnPromise)
    ]

    @objc func getRouterAddress(_ call: CAPPluginCall) {
        let monitor = NWPathMonitor(requiredInterfaceType: .wifi)
        monitor.pathUpdateHandler = { path in
            monitor.cancel()
            for case .hostPort(host: .ipv4(let address), port: _) in path.gateways {
                let text = address.rawValue.map { String($0) }.joined(separator: ".")
                return call.resolve(["address": text])
            }
            call.reject("Not on a Wi-Fi network with a router")
        }
        monitor.start(queue: .global())
    }

    @objc func getConnectedSSID(_ call: CAPPluginCall) {
        NEHotspotNetwork.fetchCurrent { network in
            guard let network = network else {
                return call.reject("Not on a Wi-Fi network, or without the right to know")
            }
            call.resolve(["ssid": network.ssid])
        }
    }
}
