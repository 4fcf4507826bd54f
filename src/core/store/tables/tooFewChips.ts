import { type AlertButton, AppAlert } from '../../alert';
import { getContent } from '../../content';
import { nextDailyReward, resolveDailyStatus } from '../../dailyStreak';
import { navigationRef } from '../../navigation';
import { api } from '../../service/api';
import { groupDigits } from '../../turkish';
import { within } from '../../within';
import { isMatchRunning } from '../currentGame';
import { refreshDailyStatus, rewardDay } from '../dailyStatus';
import { refreshOwnUser, sessionGuard } from '../staleResponses';
import type { Store } from '../storeTypes';
import { tableFailText } from './tableFailures';

/** Maximum wait for the service. On a slow connection, the dialog shows what the phone knows by then. */
const PATIENCE_MS = 1000;

interface Door {
  /** The lowest fee that the player could choose here instead. */
  lowest?: number;
  /** Closes the dialog. */
  signal?: AbortSignal;
}

/** Tells the player that they can't afford a seat, and where they could get enough chips. */
export async function explainTooFewChips(
  store: Store,
  stake: number,
  { lowest = stake, signal }: Door = {},
): Promise<void> {
  const isStillSignedIn = sessionGuard();
  const wasShort = store.getState().user.chips < stake;
  const asked = [api.wheelStatus().catch(() => null), refreshDailyStatus(store), refreshOwnUser(store)] as const;
  const [wheel] = (await within(PATIENCE_MS, Promise.all(asked))) ?? [];
  const { user, game, dailyStreak, lastClaimDate, isFeatureEnabled } = store.getState();
  // A match may have begun by now, and the dialog would cover it.
  if (!isStillSignedIn() || isMatchRunning(game)) return;
  const options = { signal, replaces: true };
  // The chips may have come from another phone, for example, or as a gift.
  const haveCome = wasShort && user.chips >= stake;
  if (haveCome) {
    return AppAlert.alert('Çiplerin geldi', 'Bu masa ücreti için artık yetiyor. Tekrar dene.', undefined, options);
  }

  const isEnough = (gift: number) => user.chips + gift >= stake;
  const daily = resolveDailyStatus(dailyStreak, lastClaimDate, rewardDay());
  const words = [tableFailText('chips')];
  if (stake > lowest) words.push('Ücreti düşür.');
  let way: AlertButton | null = user.isGuest ? null : { text: 'Çip al', onPress: () => open('Shop') };
  if (!daily.claimedToday && isEnough(daily.reward.chips)) {
    words.push(`Bugünkü ${groupDigits(daily.reward.chips)} çiplik ödülün hazır.`);
    way = { text: 'Ödülü al', onPress: () => open('DailyReward') };
  } else if (daily.claimedToday) {
    const isFree = wheel && !wheel.spunToday && isFeatureEnabled('home_wheel', true);
    const mayBring = getContent().wheel.slices.some(({ chips }) => isEnough(chips));
    if (isFree && mayBring) words.push("Oyna'daki Şanslı Çark bugün ücretsiz.");
    const { chips } = nextDailyReward(daily);
    if (isEnough(chips)) words.push(`Yarınki ödülün ${groupDigits(chips)} çip.`);
  }
  const buttons = way ? [{ text: 'Tamam', style: 'cancel' } as const, way] : undefined;
  AppAlert.alert('Çip yetmiyor', words.join('\n'), buttons, options);
}

const open = (route: 'DailyReward' | 'Shop') => navigationRef.isReady() && navigationRef.navigate(route);

/** Tells the player why the service, or the phone, refused a seat that costs `stake`. */
export async function explainSeatRefusal(
  store: Store,
  title: string,
  reason: string | undefined,
  stake: number,
  text = tableFailText(reason),
): Promise<void> {
  if (reason === 'chips') await explainTooFewChips(store, stake);
  else AppAlert.alert(title, text);
}
