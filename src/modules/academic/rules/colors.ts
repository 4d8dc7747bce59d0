/*
 * Chooses the colour classes for semesters and subjects: semesters take theirs in turn, new
 * subjects can draw one at random, and a stored colour is expanded here into a full style.
 */
import { COLOR_NAMES, type ColorStyle, resolveColorStyle } from '@/ui/colors';

export const SUBJECT_COLORS = [
  'bg-primary',
  'bg-tertiary',
  ...COLOR_NAMES.map((name) => `bg-${name}-500`),
];

/**
 * The order sets the cycle: a count of 6 starts again at bg-primary.
 */
const SEMESTER_COLORS = [
  'bg-primary',
  'bg-tertiary',
  'bg-blue-600',
  'bg-purple-600',
  'bg-error',
  'bg-green-600',
];

/** The colour of the semester that joins `count` others. */
export const semesterColor = (count: number) => SEMESTER_COLORS[count % SEMESTER_COLORS.length];

export const randomSubjectColor = () =>
  SUBJECT_COLORS[Math.floor(Math.random() * SUBJECT_COLORS.length)];

const TERTIARY: ColorStyle = {
  solid: 'bg-tertiary text-on-tertiary',
  tint: 'bg-tertiary/15',
  border: 'border-tertiary',
  text: 'text-tertiary',
};

export const getSubjectStyles = (color: string | null | undefined): ColorStyle =>
  color?.startsWith('bg-tertiary') ? TERTIARY : resolveColorStyle(color);
