import { guide, type HelpGuide, steps } from './guide';

/** Words between « and » are labels on the screens: change them together. */
export const moduleGuides: HelpGuide[] = [
  guide(
    {
      id: 'calendar',
      icon: 'calendar_today',
      title: 'Calendario',
      description: 'Crea eventos y mira tus clases y rutinas en una sola agenda.',
    },
    {
      title: 'Guía del Calendario',
      summary: 'Reúne tus eventos, clases, entregas y seguimientos por día, semana o mes.',
      sections: [
        {
          icon: 'event',
          title: 'Eventos',
          steps: steps({
            'Crea un evento':
              'Si aún no tienes un calendario, créalo primero en los ajustes del calendario. Después, en el calendario, toca el botón + de la barra inferior. Escribe el título, elige el calendario, la fecha y las horas, y guarda.',
            Repítelo:
              'En el mismo formulario puedes marcarlo como recurrente, cada semana o cada mes, hasta 100 veces; sin fecha final, se repite durante un año. El recordatorio que elijas se guarda, pero no se envía ningún aviso.',
            'Edítalo o elimínalo':
              'Toca un evento para ver sus detalles y editarlo. Al editar o eliminar uno que se repite, eliges entre «Solo este» y «Todos».',
          }),
        },
        {
          icon: 'sync',
          title: 'Clases y rutinas',
          steps: steps({
            'Tus clases aparecen solas':
              'Los horarios de las asignaturas de tu semestre y las fechas de entrega de tus trabajos se muestran en la agenda. Las clases solo aparecen si el semestre tiene fechas de inicio y fin. Todo se cambia en el módulo académico.',
            'Sigue una rutina':
              'En los ajustes del calendario, crea un calendario de tipo «Tracking (Continuo)», por ejemplo para el gimnasio. Tendrá una tarjeta en la agenda para marcar cada día como hecho.',
          }),
        },
      ],
      tips: [
        'En los ajustes del calendario eliges si se abre en la vista diaria, semanal o mensual.',
        'Crea un calendario con su propio color para cada parte de tu vida y usa el filtro para ver solo uno.',
      ],
    },
  ),
  guide(
    {
      id: 'academic',
      icon: 'school',
      title: 'Académico',
      description: 'Organiza asignaturas, horarios, calificaciones y material de estudio.',
    },
    {
      title: 'Guía del Centro Académico',
      summary:
        'Lleva cada semestre con sus asignaturas, notas y recursos, y calcula cuánto necesitas para aprobar.',
      sections: [
        {
          icon: 'menu_book',
          title: 'Asignaturas',
          steps: steps({
            'Añade una asignatura':
              'Elige un semestre, o créalo con «Añadir Semestre». En la pestaña «Asignaturas» (el libro), toca el botón + y escribe el nombre y los créditos.',
            'Arma el horario':
              'En «Horario de clases», elige el día, las horas y el aula de cada clase y toca «Añadir bloque». Al terminar, toca «Guardar Asignatura».',
          }),
        },
        {
          icon: 'calculate',
          title: 'Calificaciones',
          steps: steps({
            'Registra tus notas':
              'En la pestaña «Calificaciones» (la estrella), toca una asignatura y luego el lápiz de «Notas registradas». Escribe el porcentaje y la nota de cada corte y guarda para ver el promedio ponderado.',
            'Calcula lo que te falta':
              'Toca «Simular Nota Necesaria» e indica tu nota final objetivo. Verás el promedio que necesitas en el porcentaje que queda por evaluar.',
          }),
        },
        {
          icon: 'folder_open',
          title: 'Recursos',
          steps: steps({
            'Guarda enlaces y archivos':
              'En la pestaña «Recursos» (la carpeta), abre la carpeta de una asignatura y usa «Añadir enlace» o «Subir Archivo».',
            'Ábrelos o descárgalos':
              'Dentro de la carpeta, toca un enlace para abrirlo o un archivo para descargarlo. Subir y descargar archivos requiere conexión.',
          }),
        },
      ],
      tips: [
        'Revisa tu escala de calificación en los ajustes académicos antes de registrar notas.',
        'Un semestre archivado se elimina con sus asignaturas y notas a los 30 días. Si quieres conservarlo, no lo archives, o restáuralo antes desde «Archivados».',
      ],
    },
  ),
  guide(
    {
      id: 'projects',
      icon: 'assignment',
      title: 'Proyectos',
      description: 'Divide tus proyectos en subtareas y ordénalos por prioridad.',
    },
    {
      title: 'Guía de Proyectos',
      summary:
        'Planea tus proyectos y sigue su avance en una lista, un tablero o una matriz de prioridades.',
      sections: [
        {
          icon: 'checklist',
          title: 'Planificación',
          steps: steps({
            'Crea un proyecto':
              'En la página de proyectos, toca el botón +. Escribe el nombre, elige la categoría y toca «Crear Proyecto».',
            'Divídelo en subtareas':
              'Abre el proyecto y añade sus tareas. Al marcarlas como hechas avanza el «Progreso General».',
            'Decide qué va primero':
              'Edita el proyecto para cambiar su prioridad. En los ajustes de proyectos puedes pasar a «Tablero Kanban» o a «Matriz Eisenhower» y mover las tareas entre columnas o cuadrantes.',
          }),
        },
      ],
      tips: [
        'Inicia el temporizador Pomodoro desde una tarea para sumarle tus minutos de concentración.',
        'Crea tus propias categorías en los ajustes de proyectos.',
      ],
    },
  ),
  guide(
    {
      id: 'finance',
      icon: 'account_balance_wallet',
      title: 'Finanzas',
      description: 'Registra ingresos y gastos, maneja tus cuentas y automatiza pagos.',
    },
    {
      title: 'Guía de Finanzas',
      summary: 'Mira cuánto tienes en cada cuenta y en qué se va tu dinero cada mes.',
      sections: [
        {
          icon: 'payments',
          title: 'Movimientos y cuentas',
          steps: steps({
            'Registra un movimiento':
              'Si aún no tienes una cuenta, créala primero con «Añadir Nueva Cuenta». Después toca «Gasto» o «Ingreso». Escribe el monto y el concepto, elige la cuenta y la categoría, y guarda: el saldo se actualiza solo.',
            'Usa varias cuentas':
              'Crea otra con «Añadir Nueva Cuenta», al final de tus tarjetas. Con «Transfer» pasas dinero de una a otra.',
          }),
        },
        {
          icon: 'receipt_long',
          title: 'Recurrentes y reportes',
          steps: steps({
            'Programa lo que se repite':
              'En Configuración, abre «Finanzas» y toca «Añadir» en «Transacciones Recurrentes». Cuando llega la fecha, el movimiento se registra al abrir Finanzas.',
            'Revisa y exporta':
              'El resumen mensual muestra tus ingresos, tus gastos y su reparto por categoría. Para una hoja de cálculo, toca «Exportar» en los ajustes de Finanzas y elige «Descargar Archivo CSV».',
          }),
        },
      ],
      tips: [
        'Adjunta el recibo a un movimiento para tenerlo a mano después.',
        'Crea tus propias categorías en los ajustes de Finanzas.',
      ],
    },
  ),
  guide(
    {
      id: 'recipes',
      icon: 'restaurant_menu',
      title: 'Recetas',
      description: 'Cocina con lo que tienes, planea la semana y arma tu lista de compras.',
    },
    {
      title: 'Guía del Recetario',
      summary: 'Guarda tus recetas y conviértelas en un plan de comidas con su lista de compras.',
      sections: [
        {
          icon: 'kitchen',
          title: 'Cocina con tu despensa',
          steps: steps({
            'Busca por ingrediente':
              'Escribe en el buscador del recetario un ingrediente que tengas en casa. Quedan las recetas que lo llevan o lo mencionan.',
            'Afina el resultado':
              'Toca el icono de los controles, junto al buscador, para elegir categorías, etiquetas de dieta o solo tus favoritas.',
          }),
        },
        {
          icon: 'shopping_bag',
          title: 'Plan y compras',
          steps: steps({
            'Genera tu semana':
              'Abre «Plan Semanal», toca «Auto-generar Plan», elige tus filtros y confirma con «Generar Plan». También puedes asignar cada comida a mano. Planear requiere conexión.',
            'Lleva la lista':
              'En el planificador, «Ver lista de compras» reúne y agrupa los ingredientes de la semana. Márcalos a medida que compras.',
            'Ajusta las porciones':
              'Abre una receta y cambia las «Porciones»: las cantidades de los ingredientes se recalculan.',
          }),
        },
      ],
      tips: [
        '«Iniciar Modo Cocina Paso a Paso» te muestra la preparación de una receta un paso a la vez.',
        'En «Comunidad» encuentras recetas de otras personas para guardar en tu recetario.',
      ],
    },
  ),
  guide(
    {
      id: 'fitness',
      icon: 'fitness_center',
      title: 'Fitness',
      description: 'Arma tu rutina, entrena con temporizador y sigue tu fuerza.',
    },
    {
      title: 'Guía de Fitness',
      summary: 'Planea tu semana de entrenamiento, anota cada serie y mira cómo progresas.',
      sections: [
        {
          icon: 'sports_gymnastics',
          title: 'Rutinas y entrenamiento',
          steps: steps({
            'Arma tu rutina':
              'Elige un día y toca el botón +. Añade ejercicios de la biblioteca con sus series, repeticiones y descanso, y toca «Guardar».',
            Entrena:
              'Toca «Comenzar» en la tarjeta del día. Anota el peso y las repeticiones de cada serie, márcala al terminarla y cierra con «Finalizar».',
            'Descansa entre series':
              'Al marcar una serie empieza la cuenta regresiva del descanso, que avisa con un sonido. Puedes saltarla, o desactivar su inicio automático en los ajustes de Fitness.',
          }),
        },
        {
          icon: 'trending_up',
          title: 'Progreso',
          steps: steps({
            'Conoce tu 1RM':
              'El 1RM es el mayor peso que podrías levantar una sola vez. Se estima con el peso y las repeticiones de los entrenamientos que finalizas.',
            'Mira tu evolución':
              'En «Mis Métricas», abre «Progresión 1RM» y elige un ejercicio para ver su historial de cargas.',
          }),
        },
      ],
      tips: [
        'Si sales a mitad de un entrenamiento, puedes retomarlo en el mismo dispositivo durante tres horas.',
        'En los ajustes de Fitness eliges la fórmula del 1RM: Epley, Brzycki o Lombardi.',
      ],
    },
  ),
  guide(
    {
      id: 'selfcare',
      icon: 'spa',
      title: 'Autocuidado',
      description: 'Lleva tu agua, tu sueño, tus comidas y tu estado de ánimo.',
    },
    {
      title: 'Guía de Autocuidado',
      summary: 'Registra en pocos toques cómo te cuidas y cómo te sientes cada día.',
      sections: [
        {
          icon: 'water_drop',
          title: 'Agua y sueño',
          steps: steps({
            'Suma vasos y horas':
              'Toca «+1 Vaso (250ml)» en «Hidratación» y «+1 Hora» en «Descanso / Sueño». El botón de restar corrige un toque de más.',
            'Mira cómo va tu día':
              'El porcentaje completado promedia cuatro cosas: tu meta de agua, tu meta de sueño, tus comidas y tu estado de ánimo registrado.',
          }),
        },
        {
          icon: 'psychology',
          title: 'Comidas y diario',
          steps: steps({
            'Anota tus comidas':
              'En «Comidas del Día», registra cada comida escribiéndola o eligiendo una receta. Si ya estaba en tu plan, basta con «Comí la receta».',
            'Escribe tu diario':
              'En la tarjeta del diario, toca «Registrar». Elige tu ánimo y tu energía, anota lo que agradeces y toca «Guardar Reflexión».',
          }),
        },
      ],
      tips: [
        'Cambia tus metas de agua y de sueño en los ajustes de Autocuidado.',
        'El diario y los hábitos necesitan conexión para guardarse; el agua, el sueño y las comidas esperan en tu dispositivo.',
        '¿Olvidaste anotar algo? Elige ese día en la fila de fechas y complétalo.',
      ],
    },
  ),
];
