import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { useSetProjectProgress } from '../data/projects';

/** Sets a project's progress and says so; `reopenedText` is the toast for anything but completing it. */
export function useProjectStatus(reopenedText: string) {
  const { t } = useTranslation();
  const { mutateAsync } = useSetProjectProgress();
  return (id: string, progress: number) =>
    void mutateAsync({ id, progress }).then(
      () =>
        showToast({
          message: progress === 100 ? t('academic.projectCompletedToast') : reopenedText,
        }),
      (error) => {
        console.error('Error updating project status:', error);
        showFailure(t('academic.statusUpdateError'), error);
      },
    );
}
