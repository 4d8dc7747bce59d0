/*
 * Shows where a session was opened: the name of the place and, when there are coordinates, an
 * embedded map with the figures beneath it.
 */
import { config } from '@/core/config';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import type { DeviceSession } from './sessions';

function mapAddress(lat: number, lng: number) {
  // The box is longitude first and the marker latitude first. For latitude 40 and longitude -3
  // they are -3.05,39.97,-2.95,40.03 and 40,-3, which puts the marker in the middle.
  const query = new URLSearchParams({
    bbox: [lng - 0.05, lat - 0.03, lng + 0.05, lat + 0.03].join(),
    layer: 'mapnik',
    marker: [lat, lng].join(),
  });
  return `https://${config.mapHost}/export/embed.html?${query}`;
}

export function SessionPlace({ session }: { session: DeviceSession }) {
  const { t } = useTranslation();
  const { lat, lng, location_name } = session;
  // One flag governs both the map and the figures, so they appear together or not at all.
  const hasPosition = Boolean(lat && lng);
  return (
    <div className="shrink-0 overflow-hidden rounded-2xl bg-surface-container">
      {hasPosition && (
        <iframe
          title={t('settings.sessions.map')}
          src={mapAddress(lat, lng)}
          referrerPolicy="no-referrer"
          className="h-44 w-full"
        />
      )}
      <p className="flex items-center gap-2 px-4 py-3 text-sm">
        <Icon name="location_on" size={18} className="text-primary" />
        <span className="flex-1 font-medium">
          {location_name || t('settings.sessions.unknown')}
        </span>
        {hasPosition && (
          <span className="text-on-surface-variant tabular-nums">
            {lat.toFixed(4)}, {lng.toFixed(4)}
          </span>
        )}
      </p>
    </div>
  );
}
