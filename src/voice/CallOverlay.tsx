import { type RefObject, useRef } from 'react';
import { StatusBar } from 'react-native';
import { groupDigits } from '../core/turkish';
import { ChipStoreSheet } from '../economy/ChipStoreSheet';
import { AppModal } from '../ui/AppModal';
import { formatChips } from '../ui/format';
import { CallPill } from './CallPill';
import { CallBody } from './CallView';
import { callActions } from './callActions';
import { endedForChips } from './callPhase';
import { type CallState, isCallConnectingOrActive, isCallMinimized, useCallStore } from './callStore';
import { useServiceSeconds } from './useServiceSeconds';

/** Shows the call above every screen: in a window of its own, or as a bar while it is minimized. */
export function CallOverlay() {
  const idle = useCallStore((state) => state.phase === 'idle');
  const incoming = useCallStore((state) => state.phase === 'incoming');
  const minimized = useCallStore(isCallMinimized);
  const shopOpen = useCallStore((state) => state.shopOpen);
  const shopBack = useRef<(() => void) | null>(null);
  // Whether the call is shown as a bar. Keeps its value while the chip sheet is open, even if the call ends. Otherwise,
  // if the chips ran out during a purchase, the end screen would open a new sheet, which wouldn't show the result of
  // the purchase.
  const showsBar = useRef(minimized);
  if (!shopOpen) showsBar.current = minimized;
  if (idle) return null;
  if (showsBar.current) {
    return (
      <>
        {minimized ? <CallPill /> : null}
        <CallChipSheet inline={false} />
      </>
    );
  }
  return (
    <AppModal isUnexpected={incoming} transparent={false} animationType="fade" onBack={() => goBack(shopBack.current)}>
      <StatusBar barStyle="light-content" />
      <CallBody />
      <CallChipSheet inline back={shopBack} />
    </AppModal>
  );
}

/** Handles the back button, which can minimize only a live call. The chip sheet decides itself whether it may close. */
function goBack(closeShop: (() => void) | null) {
  const state = useCallStore.getState();
  if (state.shopOpen) closeShop?.();
  else if (isCallConnectingOrActive(state)) callActions.minimize(true);
  else if (state.phase === 'ended') callActions.dismiss();
}

export function CallChipSheet({ inline, back }: { inline: boolean; back?: RefObject<(() => void) | null> }) {
  const state = useCallStore();
  const live = isCallConnectingOrActive(state);
  const now = useServiceSeconds(state.shopOpen && live);
  const peer = state.peer?.name || 'Oyuncu';
  const outOfChips = state.phase === 'ended' && endedForChips(state.call);
  const redialLabel = state.kind === 'video' ? 'Görüntülü tekrar ara' : 'Tekrar ara';
  const redialText = outOfChips ? `${peer} ile yeniden görüşebilirsin.` : undefined;
  return (
    <ChipStoreSheet
      visible={state.shopOpen}
      inline={inline}
      back={back}
      {...sheetTexts(state, peer, now)}
      doneBody={live ? 'Görüşmen kesintisiz devam ediyor.' : redialText}
      doneAction={outOfChips ? { label: redialLabel, onPress: () => void callActions.redial() } : undefined}
      onClose={() => callActions.openShop(false)}
      onBought={callActions.chipsBought}
    />
  );
}

function sheetTexts({ phase, call, endText }: CallState, peer: string, now: number) {
  if (phase === 'ended') {
    return endedForChips(call)
      ? { title: 'Çipin bitti', subtitle: `Çip al, ${peer} ile görüşmeye devam et` }
      : { title: 'Çip Mağazası', subtitle: endText };
  }
  const price = call?.pricePerMin ? `dakikası ${formatChips(call.pricePerMin)} çip` : '';
  if (call?.minutesLeft === 0) {
    const seconds = call.paidUntil === undefined ? null : Math.max(0, Math.round(call.paidUntil - now));
    const when = seconds === null ? 'Görüşme birazdan kapanacak' : `Görüşme ${seconds} sn içinde kapanacak`;
    return { title: 'Çipin bitiyor', subtitle: `${when} · ${price}` };
  }
  const balanceText =
    call?.minutesLeft === undefined ? '' : `Çipin yaklaşık ${groupDigits(call.minutesLeft)} dakikaya yetiyor · `;
  return { title: 'Görüşmeye devam et', subtitle: balanceText + price };
}
