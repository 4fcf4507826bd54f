import type { ComponentType, ReactElement } from 'react';
import type { GameKey } from '../core/catalog';

/** A game's introduction and how-to. It contains only data and drawings. */
export interface Guide {
  howto: HowToData;
  /** Without an introduction, the how-to opens directly. */
  intro?: GuideIntroData;
}

export interface HowToData {
  key: GameKey;
  name: string;
  theme: GuideTheme;
  /** The emblem in the coloured tile beside the name. */
  Badge: ComponentType;
  /** The background of the scenes, which keeps running when the step changes. */
  StageBg: ComponentType;
  steps: readonly GuideStepData[];
  ruleChips?: readonly RuleChipData[];
  rules: readonly RuleSectionData[];
  mistakes: readonly GuideMistakeData[];
  /** Content of the points tab. */
  Points: ComponentType;
  fullRules: readonly FullRulesSectionData[];
}

export interface GuideStepData {
  title: string;
  body: string;
  tip?: string;
  /** A drawing in a box of `SCENE_W` by `SCENE_H`. */
  Scene: ComponentType;
}

export interface RuleChipData {
  label: string;
  icon: ReactElement;
  tone?: 'green';
}

export interface RuleSectionData {
  title: string;
  items: readonly RuleItemData[];
}

export interface RuleItemData {
  /** A short text such as "+2", or a drawing. */
  icon: string | ReactElement;
  title: string;
  text: string;
  badge?: string;
  example?: ReactElement;
}

export interface GuideMistakeData {
  bold: string;
  text: string;
}

export interface FullRulesSectionData {
  title: string;
  items: readonly string[];
}

/** Gradients and shadows are CSS strings. */
export interface GuideTheme {
  accent: string;
  dark: string;
  tipBg: string;
  iconBg: string;
  badge: string;
  badgeShadow: string;
  badgeBorder?: boolean;
  pill?: { bg: string; color: string; border?: string; shadow?: string };
}

export interface GuideIntroData {
  /** Voice games have a layout of their own. */
  layout: 'card' | 'voice';
  kicker: string;
  kickerIcon?: ReactElement;
  subtitle: string;
  duration: string;
  durationIcon?: ReactElement;
  Hero: ComponentType;
  Icon?: ComponentType;
  glow?: string;
  border?: string;
}
