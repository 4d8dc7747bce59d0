/*
 * Shows the three inputs for age, weight and height as text, and strips all but digits, dots and
 * commas: '70,5kg' becomes '70,5'. `onChange` gets only the field that was edited, so the parent
 * has to merge it into the profile it holds.
 */
import { useTranslation } from '@/core/texts';
import { TextInput } from '@/ui/TextInput';
import type { FitnessProfile } from '../rules/metrics';

const EXAMPLES = { age: '25', weight: '70', height: '175' };

export interface ProfileFormProps {
  profile: FitnessProfile;
  onChange: (changes: FitnessProfile) => void;
}

export function BodyFields({ profile, onChange }: ProfileFormProps) {
  const { t } = useTranslation();
  return (
    <div className="grid grid-cols-[repeat(auto-fit,minmax(4.25rem,1fr))] items-end gap-3">
      {(['age', 'weight', 'height'] as const).map((field) => (
        <TextInput
          key={field}
          label={t(`fitnessOnboarding.${field}`)}
          placeholder={EXAMPLES[field]}
          inputMode={field === 'age' ? 'numeric' : 'decimal'}
          maxLength={6}
          value={profile[field] ?? ''}
          onChange={({ target }) => onChange({ [field]: target.value.replace(/[^\d.,]/g, '') })}
        />
      ))}
    </div>
  );
}
