import { type AlertButton, AppAlert } from '../../alert';
import { getContent } from '../../content';
import { nextDailyReward, resolveDailyStatus } from '../../dailyStreak';
import { navigationRef } from '../../navigation';
import { api } from '../../service/api';
import { groupDigits } from '../../turkish';
import { waitAtMost } from '../../waitAtMost';
import { isMatchRunning } from '../currentGame';
import { refreshDailyStatus, serviceToday } from '../dailyStatus';
import { refreshOwnUser, stillSignedInGuard } from '../staleResponses';
import type { Store } from '../storeTypes';
import { tableFailText } from './tableFailures';

/** Maximum wait for the service, so that the dialog doesn't take long to appear on a slow connection. */
const TIMEOUT_MS = 1000;

interface ExplainOptions {
  /** The lowest fee that the player could choose here instead. */
  lowest?: number;
  /** Closes the dialog. */
  signal?: AbortSignal;
}

/** Tells the player that they can't afford a seat. Suggests ways to get enough chips, if there are any. */
export async function explainTooFewChips(
  store: Store,
  stake: number,
  { lowest = stake, signal }: ExplainOptions = {},
): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  const wasShort = store.getState().user.chips < stake;
  const requests = [api.wheelStatus().catch(() => null), refreshDailyStatus(store), refreshOwnUser(store)] as const;
  const [wheel] = (await waitAtMost(TIMEOUT_MS, Promise.all(requests))) ?? [];
  const { user, game, dailyStreak, lastClaimDate, isFeatureEnabled } = store.getState();
  // A match may have begun by now, and the dialog would cover it.
  if (!isStillSignedIn() || isMatchRunning(game)) return;
  const options = { signal, replaces: true };
  // The player may have received chips meanwhile, for example by claiming a reward on another phone.
  const hasEnoughNow = wasShort && user.chips >= stake;
  if (hasEnoughNow) {
    return AppAlert.alert('Çiplerin geldi', 'Bu masa ücreti için artık yetiyor. Tekrar dene.', undefined, options);
  }

  const isEnough = (extraChips: number) => user.chips + extraChips >= stake;
  const daily = resolveDailyStatus(dailyStreak, lastClaimDate, serviceToday());
  const lines = [tableFailText('chips')];
  if (stake > lowest) lines.push('Ücreti düşür.');
  let actionButton: AlertButton | null = user.isGuest ? null : { text: 'Çip al', onPress: () => openScreen('Shop') };
  if (!daily.claimedToday && isEnough(daily.reward.chips)) {
    lines.push(`Bugünkü ${groupDigits(daily.reward.chips)} çiplik ödülün hazır.`);
    actionButton = { text: 'Ödülü al', onPress: () => openScreen('DailyReward') };
  } else if (daily.claimedToday) {
    const isWheelFree = wheel && !wheel.spunToday && isFeatureEnabled('home_wheel', true);
    const canWinEnough = getContent().wheel.slices.some(({ chips }) => isEnough(chips));
    if (isWheelFree && canWinEnough) lines.push("Oyna'daki Şanslı Çark bugün ücretsiz.");
    const { chips } = nextDailyReward(daily);
    if (isEnough(chips)) lines.push(`Yarınki ödülün ${groupDigits(chips)} çip.`);
  }
  const buttons = actionButton ? [{ text: 'Tamam', style: 'cancel' } as const, actionButton] : undefined;
  AppAlert.alert('Çip yetmiyor', lines.join('\n'), buttons, options);
}

const openScreen = (route: 'DailyReward' | 'Shop') => navigationRef.isReady() && navigationRef.navigate(route);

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
