/*
 * Computes rating and download figures from plain lists, without keeping any state.
 */
import { percentOf } from '@/core/numbers';

/** The mean and the rate are undefined while nobody has rated. */
export function satisfactionOf(ratings: readonly number[]) {
  const count = (stars: number) => ratings.filter((rating) => rating === stars).length;
  const totalRatings = ratings.length;
  const sum = ratings.reduce((all, rating) => all + rating, 0);
  // Ratings of 5, 4, 1 and 1 add up to 11: the mean of 2.75 reads '2.8', and two of four have at
  // least 4 stars, a rate of 50.
  return {
    totalRatings,
    avgRating: totalRatings ? (sum / totalRatings).toFixed(1) : undefined,
    satisfactionRate: totalRatings ? percentOf(count(5) + count(4), totalRatings) : undefined,
    ratingsCount: [5, 4, 3, 2, 1].map((stars) => ({ stars, count: count(stars) })),
  };
}

export function countDownloads(details: readonly unknown[]) {
  const count = (platform: string) =>
    details.filter((one) => (one as { platform?: unknown } | null)?.platform === platform).length;
  const counts = {
    android: count('android'),
    windows: count('windows'),
    mac: count('mac'),
    linux: count('linux'),
  };
  // The total covers the four platforms above, so records naming another one are left out.
  return { ...counts, total: Object.values(counts).reduce((all, one) => all + one) };
}
