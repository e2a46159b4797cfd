cd "$(dirname "$0")"; EXPO_OFFLINE=1 EXPO_NO_TELEMETRY=1 EXPO_NO_TYPESCRIPT_SETUP=1 CI=1 ../../node_modules/.bin/expo export -p web --output-dir /tmp/rl/page 2>&1 | tail -15
