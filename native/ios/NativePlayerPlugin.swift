import AVKit
import Capacitor

@objc(NativePlayerPlugin)
public class NativePlayerPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "NativePlayerPlugin"
    public let jsName = "NativePlayer"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "setAudioOutput", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "play", returnType: CAPPluginReturnPromise)
    ]

    @objc func setAudioOutput(_ call: CAPPluginCall) {
        let session = AVAudioSession.sharedInstance()
        do {
            try session.setCategory(.playAndRecord)
            try session.overrideOutputAudioPort(call.getString("output") == "speaker" ? .speaker : .none)
            call.resolve()
        } catch {
            call.reject(error.localizedDescription)
        }
    }

    @objc func play(_ call: CAPPluginCall) {
        guard let url = URL(string: call.getString("url") ?? "") else { return call.reject("No address") }
        let headers = call.getObject("headers") ?? [:]
        DispatchQueue.main.async {
            let asset = AVURLAsset(url: url, options: ["AVURLAssetHTTPHeaderFieldsKey": headers])
            let player = PlayerController()
            player.player = AVPlayer(playerItem: AVPlayerItem(asset: asset))
            player.onClosed = { call.resolve() }
            self.bridge?.viewController?.present(player, animated: true) { player.player?.play() }
        }
    }
}

private final class PlayerController: AVPlayerViewController {
    var onClosed: () -> Void = {}

    override func viewDidDisappear(_ animated: Bool) {
        super.viewDidDisappear(animated)
        if isBeingDismissed { onClosed() }
    }
}
