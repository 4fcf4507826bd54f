import type { ComponentType, ReactElement } from 'react';
import type { GameKey } from '../core/catalog';

/** A game's introduction and how-to. It contains only data and drawings. */
export interface Guide {
  howto: HowTo;
  /** Without an introduction, the how-to opens directly. */
  intro?: GuideIntro;
}

export interface HowTo {
  key: GameKey;
  name: string;
  theme: GuideTheme;
  /** The emblem in the coloured tile beside the name. */
  Badge: ComponentType;
  /** The background of the scenes, which keeps running when the step changes. */
  StageBg: ComponentType;
  steps: readonly GuideStep[];
  ruleChips?: readonly RuleChip[];
  rules: readonly RuleSection[];
  mistakes: readonly Mistake[];
  /** Content of the points tab. */
  Points: ComponentType;
  fullRules: readonly FullRulesSection[];
}

export interface GuideStep {
  title: string;
  body: string;
  tip?: string;
  /** An endless animation in a box of `SCENE_W` by `SCENE_H`. */
  Scene: ComponentType;
}

export interface RuleChip {
  label: string;
  icon: ReactElement;
  tone?: 'green';
}

export interface RuleSection {
  title: string;
  items: readonly RuleItem[];
}

export interface RuleItem {
  /** A short text such as "+2", or a drawing. */
  icon: string | ReactElement;
  title: string;
  text: string;
  badge?: string;
  example?: ReactElement;
}

export interface Mistake {
  bold: string;
  text: string;
}

export interface FullRulesSection {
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

export interface GuideIntro {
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
