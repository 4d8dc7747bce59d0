/*
 * Shows the owner's figures on one page: support ratings, active users, downloads by platform and
 * totals for the app's modules. They come from a single query, and its result is spread into the
 * three panels below as props. Parts of that result may be missing on their own, so each place has
 * a substitute, a dash for single numbers and a retry element for whole panels, and the remaining
 * figures still appear.
 */
import type { ReactNode } from 'react';
import { percentOf } from '@/core/numbers';
import { Icon } from '@/ui/Icon';
import { QueryFallback } from '@/ui/ListState';
import { ProgressBar } from '@/ui/Progress';
import { QueryError } from '@/ui/QueryError';
import { type OwnerMetrics, useOwnerMetrics } from '../data/reports';
import { AdminStatCard } from '../shared/AdminStatCard';
import { Card, Loading, TabPage } from '../shared/layout';
import { Chip, Notice } from '../shared/tones';

/**
 * The id is also the key under which the download count is read, so it must match a field of
 * downloads; the const assertion keeps the ids literal for that lookup. The array order is the
 * order on screen.
 */
const PLATFORMS = [
  { id: 'android', name: 'Android APK', icon: 'android', color: '#10B981' },
  { id: 'windows', name: 'Windows (.exe)', icon: 'desktop_windows', color: '#3B82F6' },
  { id: 'mac', name: 'macOS (.dmg)', icon: 'laptop_mac', color: '#8B5CF6' },
  { id: 'linux', name: 'Linux (.AppImage)', icon: 'terminal', color: '#F59E0B' },
] as const;

/** In Spanish only, like the debug tools. */
export default function AdminOwnerMetricsTab() {
  const query = useOwnerMetrics();
  const metrics = query.data;
  // Only missing data leads to the fallback. Once there are metrics, the state of the query is no
  // longer looked at, so they stay on screen during a new fetch.
  if (!metrics) {
    return (
      <QueryFallback query={query} loading={<Loading>Cargando analítica ejecutiva...</Loading>} />
    );
  }
  // The empty object lets the three names be read when satisfaction is missing; they are then
  // undefined and show as dashes. The ?? below keeps real zeros, so an average of 0 appears as 0.
  // The rate is tested separately because its percent sign would otherwise follow the word
  // undefined.
  const { avgRating, satisfactionRate, totalRatings } = metrics.satisfaction ?? {};
  // One element for both panels. Its retry fetches the whole query again, not just the panel it
  // stands in.
  const unread = <QueryError compact onRetry={() => void query.refetch()} />;
  return (
    <div lang="es">
      <TabPage
        title="Métricas del Propietario"
        subtitle="Satisfacción con el soporte (CSAT), descargas por plataforma y salud de los módulos."
        action={
          <Chip tone="amber" icon="query_stats">
            Dirección
          </Chip>
        }
      >
        <div className="grid gap-3 md:grid-cols-2">
          <AdminStatCard
            icon="star"
            tone="amber"
            label="Satisfacción Soporte (CSAT)"
            value={
              <>
                {avgRating ?? '—'} <span className="text-base font-medium">/ 5.0 ⭐</span>
              </>
            }
          >
            {satisfactionRate === undefined ? '—' : `${satisfactionRate}%`} satisfacción ·{' '}
            {totalRatings ?? '—'} reseñas
          </AdminStatCard>
          <AdminStatCard
            icon="group"
            label="Usuarios & Tráfico Activo"
            value={metrics.userCount ?? '—'}
          >
            {metrics.dauCount ?? '—'} DAU
          </AdminStatCard>
          <Downloads {...metrics} unread={unread} />
          <Ratings {...metrics} unread={unread} />
        </div>
        <Modules {...metrics} />
      </TabPage>
    </div>
  );
}

/** `unread` takes the place of figures that could not be read. */
type PanelProps = OwnerMetrics & { unread: ReactNode };

/**
 * Without downloads the card keeps its title but shows only the retry element, since each platform
 * then renders nothing and the total chip is left out.
 */
function Downloads({ downloads, unread }: PanelProps) {
  return (
    <Card
      icon="download"
      title="Descargas por Plataforma"
      subtitle="Instalaciones solicitadas desde la Landing Page"
      action={downloads && <Chip tone="primary">{downloads.total} Totales</Chip>}
    >
      {!downloads && unread}
      {PLATFORMS.map(({ id, name, icon, color }) => {
        if (!downloads) return null;
        // The text shows the real share, but the bar is never set below 4, so a small or zero
        // share remains visible: a share of 1 reads 1% with a bar at 4, while a share of 30 gives
        // 30 in both.
        const share = percentOf(downloads[id], downloads.total);
        // The platform colour is set once on the wrapper and inherited by the icon and, through
        // text-inherit, by the bar. The name and the count set their own text colours.
        return (
          <div key={id} style={{ color }} className="space-y-1.5">
            <p className="flex flex-wrap items-center gap-x-2 text-sm">
              <Icon name={icon} size={20} />
              <span className="flex-1 font-medium text-on-surface">{name}</span>
              <span className="text-on-surface-variant tabular-nums">
                {downloads[id]} descargas ({share}%)
              </span>
            </p>
            <ProgressBar value={Math.max(4, share)} height={6} className="text-inherit" />
          </div>
        );
      })}
    </Card>
  );
}

/**
 * Each bar is measured against the total number of ratings rather than the most frequent score,
 * and the rows keep the order in which ratingsCount delivers them. The notice below is fixed text
 * and appears even without ratings; its closing time isn't read from the metrics, so it has to be
 * edited by hand if that rule changes.
 */
function Ratings({ satisfaction, unread }: PanelProps) {
  return (
    <Card
      icon="thumb_up"
      tone="amber"
      title="Calificaciones del Soporte (CSAT)"
      subtitle="Encuestas enviadas al resolver tickets y chats"
    >
      <div className="space-y-2">
        {!satisfaction && unread}
        {satisfaction?.ratingsCount.map(({ stars, count }) => (
          <div key={stars} className="flex items-center gap-2 text-sm tabular-nums">
            {stars}
            <Icon name="star" label="estrellas" filled size={16} className="text-amber-500" />
            <ProgressBar
              value={percentOf(count, satisfaction.totalRatings)}
              className="flex-1 text-amber-500"
            />
            <span className="min-w-8 text-right text-on-surface-variant">{count}</span>
          </div>
        ))}
      </div>
      <Notice icon="auto_awesome">
        <strong>Cierre automático activo:</strong> Tickets inactivos se cierran a las 48h
      </Notice>
    </Card>
  );
}

/**
 * Takes no retry element, because each number here falls back to a dash by itself: 12 tasks with
 * an unknown project count show as 12 above 'Tareas (— Proy)'. A real zero is shown as 0, which
 * keeps an unused module apart from a figure that wasn't delivered.
 */
function Modules(metrics: OwnerMetrics) {
  return (
    <Card
      icon="apps"
      title="Salud y Actividad por Módulo"
      subtitle="Volumen de datos y uso real acumulado en cada área del ecosistema"
    >
      <div className="grid grid-cols-[repeat(auto-fill,minmax(min(9rem,100%),1fr))] gap-3 sm:grid-cols-3">
        <AdminStatCard
          icon="payments"
          tone="emerald"
          value={metrics.financeTransactions ?? '—'}
          label="Transacciones"
        />
        <AdminStatCard
          icon="school"
          tone="indigo"
          value={metrics.academicSubjects ?? '—'}
          label="Clases & Horarios"
        />
        <AdminStatCard
          icon="folder_open"
          tone="blue"
          value={metrics.tasksCount ?? '—'}
          label={`Tareas (${metrics.projectsCount ?? '—'} Proy)`}
        />
        <AdminStatCard
          icon="restaurant"
          tone="amber"
          value={metrics.recipesCount ?? '—'}
          label="Recetas"
        />
        <AdminStatCard
          icon="fitness_center"
          tone="orange"
          value={metrics.fitnessRoutines ?? '—'}
          label="Rutinas"
        />
        <AdminStatCard
          icon="spa"
          tone="pink"
          value={metrics.selfCareLogs ?? '—'}
          label="Hábitos & Comidas"
        />
      </div>
    </Card>
  );
}
