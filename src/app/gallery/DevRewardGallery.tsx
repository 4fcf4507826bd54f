/*
 * Draws the reward widgets with fixed sample amounts. The `fly` buttons call `coinFx` directly,
 * while the `reward` button sets the component's one piece of state, which mounts the celebration
 * until its `onClose` clears it.
 */
import { useState } from 'react';
import { dailyRewards } from '../../core/dailyStreak';
import { DayTile } from '../../economy/DayTile';
import { RewardCelebration } from '../../economy/RewardCelebration';
import { ChipBalance, PrimaryButton } from '../../ui/Buttons';
import { CoinTarget } from '../../ui/CoinTarget';
import { coinFx } from '../../ui/coinFx';

/** Flying coins, and the rewards that send them. */
export function DevRewardGallery() {
  // Closing unmounts the celebration, so the next press on `reward` mounts a new one with fresh
  // state.
  const [won, setWon] = useState(false);
  // Day 4 plays the part of today: day 3 is drawn as done and day 5 as future.
  return (
    <>
      <CoinTarget>
        <ChipBalance chips={12_345} />
      </CoinTarget>
      {[30, 5000, 4_000_000].map((amount) => (
        <PrimaryButton key={amount} title={`fly ${amount}`} onPress={() => coinFx.fly(amount)} />
      ))}
      <PrimaryButton title="reward" onPress={() => setWon(true)} />
      {won ? (
        <RewardCelebration
          reward={{ title: 'Şans senden yana!', amount: 25_000 }}
          balance={125_000}
          onClose={() => setWon(false)}
        />
      ) : null}
      {dailyRewards().map((reward) => (
        <DayTile
          key={reward.day}
          {...reward}
          state={reward.day < 4 ? 'done' : reward.day === 4 ? 'today' : 'future'}
          width={62}
          pulse
          fresh={false}
        />
      ))}
    </>
  );
}
