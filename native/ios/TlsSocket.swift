import Foundation
import Security

/// A WebSocket that shows a certificate of its own.
///
/// The gateways' authority also signs what apps show, so another home's user could pose as a gateway. Where the
/// app's certificate names its gateway, the gateway's own must name it, too.
final class TlsSocket: NSObject, URLSessionWebSocketDelegate {
    /// "open", "message" with its text, "error", and at the end "close", with a code if there is one.
    typealias Receiver = (_ type: String, _ more: [String: Any]) -> Void

    private static let largestMessage = 16 << 20
    private static let pingSeconds = 20.0
    private let receiver: Receiver
    private var task: URLSessionWebSocketTask?
    private var serialNo = ""
    private var identity: URLCredential?
    private var authority: SecCertificate?
    private var isClosed = false
    private var isThere = true

    init(receiver: @escaping Receiver) { self.receiver = receiver }

    func open(url: String, serialNo: String, certificate: String, password: String, authority: String) {
        self.serialNo = serialNo
        Self.keepOutOfBackups(URL(fileURLWithPath: certificate).deletingLastPathComponent())
        identity = Self.readIdentity(certificate, password)
        self.authority = Self.readAuthority(authority)
        guard let address = URL(string: url), identity != nil, self.authority != nil else {
            return end(isError: true, code: nil)
        }
        let session = URLSession(configuration: .ephemeral, delegate: self, delegateQueue: nil)
        let task = session.webSocketTask(with: address)
        task.maximumMessageSize = Self.largestMessage
        self.task = task
        task.resume()
        // The session keeps its delegate until it has ended, which is when the task has.
        session.finishTasksAndInvalidate()
        receive()
    }

    func send(_ text: String, done: @escaping (Error?) -> Void) {
        task?.send(.string(text), completionHandler: done)
    }

    func close() { task?.cancel(with: .normalClosure, reason: nil) }

    private func receive() {
        task?.receive { [weak self] result in
            // The delegate hears of a failure, too.
            guard case .success(let message) = result else { return }
            if case .string(let text) = message { self?.receiver("message", ["text": text]) }
            self?.receive()
        }
    }

    /// A gateway that loses its power says no farewell.
    private func ping() {
        guard let task = task, !isClosed else { return }
        if !isThere { return task.cancel() }
        isThere = false
        task.sendPing { [weak self] error in
            if error == nil { self?.isThere = true }
        }
        DispatchQueue.main.asyncAfter(deadline: .now() + Self.pingSeconds) { [weak self] in self?.ping() }
    }

    private func end(isError: Bool, code: Int?) {
        if isClosed { return }
        isClosed = true
        if isError { receiver("error", [:]) }
        receiver("close", code.map { ["code": $0] } ?? [:])
    }

    func urlSession(
        _ session: URLSession, webSocketTask: URLSessionWebSocketTask, didOpenWithProtocol name: String?
    ) {
        receiver("open", [:])
        ping()
    }

    func urlSession(
        _ session: URLSession, webSocketTask: URLSessionWebSocketTask,
        didCloseWith code: URLSessionWebSocketTask.CloseCode, reason: Data?
    ) { end(isError: false, code: code.rawValue) }

    func urlSession(_ session: URLSession, task: URLSessionTask, didCompleteWithError error: Error?) {
        end(isError: error != nil, code: 1006)
    }

    func urlSession(
        _ session: URLSession, didReceive challenge: URLAuthenticationChallenge,
        completionHandler: @escaping (URLSession.AuthChallengeDisposition, URLCredential?) -> Void
    ) {
        switch challenge.protectionSpace.authenticationMethod {
        case NSURLAuthenticationMethodClientCertificate:
            completionHandler(.useCredential, identity)
        case NSURLAuthenticationMethodServerTrust:
            guard let trust = challenge.protectionSpace.serverTrust, isSigned(trust), isMeant(trust) else {
                return completionHandler(.cancelAuthenticationChallenge, nil)
            }
            completionHandler(.useCredential, URLCredential(trust: trust))
        default:
            completionHandler(.performDefaultHandling, nil)
        }
    }

    /// By the gateways' authority.
    private func isSigned(_ trust: SecTrust) -> Bool {
        guard let authority = authority else { return false }
        SecTrustSetPolicies(trust, SecPolicyCreateBasicX509())
        SecTrustSetAnchorCertificates(trust, [authority] as CFArray)
        SecTrustSetAnchorCertificatesOnly(trust, true)
        return SecTrustEvaluateWithError(trust, nil)
    }

    private func isMeant(_ trust: SecTrust) -> Bool {
        var own: SecCertificate?
        if let identity = identity?.identity { SecIdentityCopyCertificate(identity, &own) }
        let chain = SecTrustCopyCertificateChain(trust) as? [SecCertificate]
        return !isNamed(in: own) || isNamed(in: chain?.first)
    }

    private func isNamed(in certificate: SecCertificate?) -> Bool {
        guard let certificate = certificate else { return false }
        var name: CFString?
        SecCertificateCopyCommonName(certificate, &name)
        return (name as String?)?.contains(serialNo) ?? false
    }

    /// A folder's name alone keeps no key out of them.
    private static func keepOutOfBackups(_ folder: URL) {
        var folder = folder
        var values = URLResourceValues()
        values.isExcludedFromBackup = true
        try? folder.setResourceValues(values)
    }

    private static func readIdentity(_ path: String, _ password: String) -> URLCredential? {
        guard let data = FileManager.default.contents(atPath: path) else { return nil }
        let options = [kSecImportExportPassphrase as String: password] as CFDictionary
        var items: CFArray?
        guard SecPKCS12Import(data as CFData, options, &items) == errSecSuccess,
              let first = (items as? [[String: Any]])?.first,
              let identity = first[kSecImportItemIdentity as String]
        else { return nil }
        return URLCredential(identity: identity as! SecIdentity, certificates: nil, persistence: .forSession)
    }

    private static func readAuthority(_ path: String) -> SecCertificate? {
        guard let pem = try? String(contentsOfFile: path, encoding: .utf8) else { return nil }
        let body = pem.components(separatedBy: .newlines).filter { !$0.hasPrefix("-----") }.joined()
        return Data(base64Encoded: body).flatMap { SecCertificateCreateWithData(nil, $0 as CFData) }
    }
}
