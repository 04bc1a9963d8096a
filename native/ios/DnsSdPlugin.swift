import Capacitor
import Foundation

/// Tells of the services that announce themselves on the local network.
@objc(DnsSdPlugin)
public class DnsSdPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "DnsSdPlugin"
    public let jsName = "DnsSd"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "watch", returnType: CAPPluginReturnCallback),
        CAPPluginMethod(name: "unwatch", returnType: CAPPluginReturnPromise)
    ]
    /// Touched on the main queue only, where it also hears from the system.
    private var search: Search?

    @objc func watch(_ call: CAPPluginCall) {
        call.keepAlive = true
        DispatchQueue.main.async {
            self.end()
            self.search = Search(call)
        }
    }

    @objc func unwatch(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            self.end()
            call.resolve()
        }
    }

    private func end() {
        guard let search = search else { return }
        search.end()
        // The last answer is empty, and frees the page's callback.
        search.call.keepAlive = false
        search.call.resolve()
        bridge?.releaseCall(search.call)
        self.search = nil
    }
}

private final class Search: NSObject, NetServiceBrowserDelegate, NetServiceDelegate {
    let call: CAPPluginCall
    private let browser = NetServiceBrowser()
    private var found: Set<NetService> = []

    init(_ call: CAPPluginCall) {
        self.call = call
        super.init()
        browser.delegate = self
        browser.searchForServices(ofType: call.getString("type") ?? "", inDomain: "local.")
    }

    func end() {
        browser.delegate = nil
        browser.stop()
        for service in found {
            service.delegate = nil
            service.stop()
        }
    }

    func netServiceBrowser(_ browser: NetServiceBrowser, didNotSearch errors: [String: NSNumber]) {
        call.reject("The search failed: \(errors)")
    }

    func netServiceBrowser(_ browser: NetServiceBrowser, didFind service: NetService, moreComing: Bool) {
        found.insert(service)
        tell("added", service)
        service.delegate = self
        service.resolve(withTimeout: 10)
    }

    func netServiceBrowser(_ browser: NetServiceBrowser, didRemove service: NetService, moreComing: Bool) {
        found.remove(service)
        tell("removed", service)
    }

    func netServiceDidResolveAddress(_ service: NetService) { tell("resolved", service) }

    private func tell(_ action: String, _ service: NetService) {
        let record = service.txtRecordData().map(NetService.dictionary(fromTXTRecord:)) ?? [:]
        call.resolve([
            "action": action,
            "service": [
                "name": service.name,
                "ipv4Addresses": (service.addresses ?? []).compactMap(Self.ipv4),
                "txtRecord": record.mapValues { String(decoding: $0, as: UTF8.self) }
            ] as [String: Any]
        ])
    }

    private static func ipv4(_ address: Data) -> String? {
        address.withUnsafeBytes { bytes in
            guard bytes.count >= MemoryLayout<sockaddr_in>.size else { return nil }
            let socket = bytes.loadUnaligned(as: sockaddr_in.self)
            return socket.sin_family == sa_family_t(AF_INET) ? String(cString: inet_ntoa(socket.sin_addr)) : nil
        }
    }
}
