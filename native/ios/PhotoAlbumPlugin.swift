import Capacitor
import Photos

@objc(PhotoAlbumPlugin)
public class PhotoAlbumPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "PhotoAlbumPlugin"
    public let jsName = "PhotoAlbum"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "saveImage", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "saveVideo", returnType: CAPPluginReturnPromise)
    ]

    @objc func saveImage(_ call: CAPPluginCall) { save(call, as: .photo) }

    @objc func saveVideo(_ call: CAPPluginCall) { save(call, as: .video) }

    /// The system asks the user by itself, if need be.
    private func save(_ call: CAPPluginCall, as kind: PHAssetResourceType) {
        guard let file = URL(string: call.getString("path") ?? "") else { return call.reject("No such file") }
        PHPhotoLibrary.shared().performChanges {
            PHAssetCreationRequest.forAsset().addResource(with: kind, fileURL: file, options: nil)
        } completionHandler: { isSaved, error in
            if isSaved { call.resolve() } else { call.reject(error?.localizedDescription ?? "Not saved") }
        }
    }
}
