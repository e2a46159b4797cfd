import { registerRootComponent } from 'expo';
import { Text, View } from 'react-native';

function App() {
  return (
    <View>
      <Text>Cassa</Text>
    </View>
  );
}

registerRootComponent(App);
