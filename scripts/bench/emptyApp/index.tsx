/**
 * An almost empty app, with which the benchmarks compare the size and speed of the real one. It has the same main
 * libraries, but only one screen with a button and a tile to drag.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { registerRootComponent } from 'expo';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Gesture, GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import Svg, { Rect } from 'react-native-svg';
import { create } from 'zustand';

const Stack = createNativeStackNavigator();
/**
 * The count lives outside the component, so `countTap` can change it without a hook, and the
 * selector in `OneTile` renders the new number.
 */
const useTaps = create<{ taps: number }>()(() => ({ taps: 0 }));
const countTap = () => useTaps.setState(({ taps }) => ({ taps: taps + 1 }));

/**
 * A tap goes through the store and a React render, while a drag only changes shared values and
 * moves the tile without rendering. The benchmark looks for the texts `Taps: 0` and `Tile`, so
 * they must change together with it.
 */
function OneTile() {
  const taps = useTaps((state) => state.taps);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  // `changeX` and `changeY` are distances since the previous event, so they are added up: moves of
  // 5 and 3 put the tile at 8. The sum survives the end of a drag, and the next one continues from
  // there.
  const drag = Gesture.Pan().onChange((move) => {
    x.set(x.get() + move.changeX);
    y.set(y.get() + move.changeY);
  });
  const position = useAnimatedStyle(() => ({ transform: [{ translateX: x.get() }, { translateY: y.get() }] }));
  return (
    <View style={styles.screen}>
      <Pressable accessibilityRole="button" onPress={countTap}>
        <Text>{`Taps: ${taps}`}</Text>
      </Pressable>
      <GestureDetector gesture={drag}>
        <Animated.View accessibilityLabel="Tile" style={[styles.tile, position]}>
          <Svg width={40} height={56}>
            <Rect width={40} height={56} rx={6} fill="#F5E9D0" />
          </Svg>
        </Animated.View>
      </GestureDetector>
    </View>
  );
}

/**
 * `GestureDetector` works only below a `GestureHandlerRootView`, so that one encloses everything.
 */
const EmptyApp = () => (
  <GestureHandlerRootView style={styles.screen}>
    <SafeAreaProvider>
      <NavigationContainer>
        <Stack.Navigator>
          <Stack.Screen name="Tile" component={OneTile} />
        </Stack.Navigator>
      </NavigationContainer>
    </SafeAreaProvider>
  </GestureHandlerRootView>
);

const styles = StyleSheet.create({
  screen: { flex: 1 },
  tile: { width: 40, height: 56 },
});

registerRootComponent(EmptyApp);
