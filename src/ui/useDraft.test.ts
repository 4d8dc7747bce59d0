// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useDraft } from './useDraft';

test('changes are the fields whose values differ from the first render', () => {
  const { result } = renderHook(() => useDraft({ title: 'Pan', tags: ['a'], files: [] as File[] }));
  const files = [new File([], 'receipt.png')];
  act(() => result.current[1]({ title: 'Pan ', tags: ['a'], files }));
  const [, , changes] = result.current;
  // `tags` is a new array with equal contents, and so no change.
  expect(changes()).toEqual({ title: 'Pan ', files });
  // The mapping is applied to the first values as well as the present ones, so `Pan ` trims back
  // to `Pan` and drops out.
  expect(changes((draft) => ({ ...draft, title: draft.title.trim() }))).toEqual({ files });
});
