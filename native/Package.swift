// swift-tools-version: 5.9
import PackageDescription

let package = Package(
    name: "CorvantNative",
    // `cap sync` writes only the major version into the package that uses this one, which may not ask for less.
    platforms: [.iOS(.v16)],
    products: [.library(name: "CorvantNative", targets: ["CorvantNative"])],
    dependencies: [
        .package(url: "https://github.com/ionic-team/capacitor-swift-pm.git", from: "8.0.0")
    ],
    targets: [
        .target(
            name: "CorvantNative",
            dependencies: [
                .product(name: "Capacitor", package: "capacitor-swift-pm"),
                .product(name: "Cordova", package: "capacitor-swift-pm")
            ],
            path: "ios")
    ]
)
