import { useClearings } from './data/clearings';

/** On every page: a history that was cleared on one device leaves the others too. */
export default function Clearings() {
  useClearings();
  return null;
}
