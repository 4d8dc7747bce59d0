/*
 * Takes the user to what a resource holds. A link must first pass webAddressOf, while a file gets
 * a signed address that a temporary anchor then opens. A rejected link or a failed signing ends in
 * a notice to the user.
 */
import { showFailure } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { translate } from '@/core/texts';
import { signedDownloadLink } from '../data/files';
import type { Resource } from '../data/resources';
import { downloadNameOf, webAddressOf } from '../rules/resources';

/** Opens a link in a new tab, or downloads a file. */
export async function openResource(resource: Resource) {
  if (resource.type === 'link') {
    const address = webAddressOf(resource.url);
    if (address) window.open(address, '_blank', 'noopener,noreferrer');
    else showError(translate('academicPage.resource.badLink'));
    return;
  }
  if (!resource.url) return;
  try {
    const download = downloadNameOf(resource);
    const href = await signedDownloadLink(resource.url, download);
    const link = document.createElement('a');
    // Object.assign returns the anchor itself, so it can be clicked without ever joining the page.
    Object.assign(link, { href, download, target: '_blank', rel: 'noopener noreferrer' }).click();
  } catch (error) {
    console.error('Error downloading resource:', error);
    showFailure(translate('academicPage.resource.downloadFailed'), error);
  }
}
