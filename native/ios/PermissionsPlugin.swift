import AVFoundation
import Capacitor
import CoreLocation
import Photos
import UserNotifications

@objc(PermissionsPlugin)
public class PermissionsPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "PermissionsPlugin"
    public let jsName = "Permissions"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "check", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "request", returnType: CAPPluginReturnPromise)
    ]

    @objc func check(_ call: CAPPluginCall) {
        Task { call.resolve(["granted": await isGranted(call.getString("permission") ?? "")]) }
    }

    @objc func request(_ call: CAPPluginCall) {
        Task {
            var granted = true
            for permission in call.getArray("permissions", String.self) ?? [] {
                if await isGranted(permission) { continue }
                await ask(permission)
                granted = await isGranted(permission) && granted
            }
            call.resolve(["granted": granted])
        }
    }

    private func isGranted(_ permission: String) async -> Bool {
        switch permission {
        case "camera":
            return AVCaptureDevice.authorizationStatus(for: .video) == .authorized
        case "microphone":
            return AVCaptureDevice.authorizationStatus(for: .audio) == .authorized
        case "photos":
            return [.authorized, .limited].contains(PHPhotoLibrary.authorizationStatus(for: .readWrite))
        case "location":
            return [.authorizedAlways, .authorizedWhenInUse].contains(CLLocationManager().authorizationStatus)
        case "notifications":
            let settings = await UNUserNotificationCenter.current().notificationSettings()
            return settings.authorizationStatus == .authorized
        default:
            return false
        }
    }

    /// The system shows nothing to a user who has answered before.
    private func ask(_ permission: String) async {
        switch permission {
        case "camera": _ = await AVCaptureDevice.requestAccess(for: .video)
        case "microphone": _ = await AVCaptureDevice.requestAccess(for: .audio)
        case "photos": _ = await PHPhotoLibrary.requestAuthorization(for: .readWrite)
        case "location": await LocationQuestion().ask()
        case "notifications":
            let center = UNUserNotificationCenter.current()
            _ = try? await center.requestAuthorization(options: [.alert, .badge, .sound])
        default: break
        }
    }
}

@MainActor
private final class LocationQuestion: NSObject, CLLocationManagerDelegate {
    private let manager = CLLocationManager()
    private var answer: CheckedContinuation<Void, Never>?

    func ask() async {
        guard manager.authorizationStatus == .notDetermined else { return }
        await withCheckedContinuation { answer in
            self.answer = answer
            manager.delegate = self
            manager.requestWhenInUseAuthorization()
        }
    }

    /// The first call tells that nothing is decided yet.
    nonisolated func locationManagerDidChangeAuthorization(_ manager: CLLocationManager) {
        if manager.authorizationStatus == .notDetermined { return }
        Task { @MainActor in
            answer?.resume()
            answer = nil
        }
    }
}
