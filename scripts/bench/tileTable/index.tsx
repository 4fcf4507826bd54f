/** The tile table by itself, for the drag that is measured: no service, no player, the same tiles each time. */
import { registerRootComponent } from 'expo';
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { TileTableGallery } from '../../../src/games/tilekit/TileTableGallery';

const TileTable = () => (
  <GestureHandlerRootView style={styles.screen}>
    <SafeAreaProvider>
      <TileTableGallery />
    </SafeAreaProvider>
  </GestureHandlerRootView>
);

const styles = StyleSheet.create({ screen: { flex: 1 } });

registerRootComponent(TileTable);
