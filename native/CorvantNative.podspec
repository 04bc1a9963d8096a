require 'json'

package = JSON.parse(File.read(File.join(__dir__, 'package.json')))

Pod::Spec.new do |s|
  s.name = 'CorvantNative'
  s.version = package['version']
  s.summary = package['description']
  s.license = { :type => 'Proprietary' }
  s.homepage = 'https://www.example.com/'
  s.author = 'Corvant'
  s.source = { :path => '.' }
  s.source_files = 'ios/**/*.swift'
  s.ios.deployment_target = '16.4'
  s.dependency 'Capacitor'
  s.swift_version = '5.1'
end
