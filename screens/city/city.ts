// The choice of the city.
import { content } from '../../content/content.ts';
import { Track } from '../../sim/track.ts';
import { element } from '../../ui/page.ts';
import { buildAhead } from '../../race/place.ts';
import { liberadas } from '../../race/profile.ts';
import { state } from '../../race/state.ts';

/** Points for each stretch between two control points: enough for a drawing the size of a stamp. */
const OUTLINE = 10;

/** Mounts the city picker: not before it is first needed, since its cards load their own paintings. */
export function buildStages(): void {
  const picker = globalThis.ZNK_CIDADES;
  if (!picker) return;
  picker.montar({
    host: element('stage-grid'),
    tela: element('s-stage'),
    cta: element('b-to-stake'),
    alvo: element('cidade-alvo'),
    tracks: content.TRACKS,
    season: content.SEASON,
    unlocked: liberadas(),
    selected: state.stage,
    pontos: ({ control }) => Track.catmullClosed(control, OUTLINE),
    onSelect(id) {
      state.stage = id;
      void buildAhead();
    },
  });
  // A city that this account has not opened gives way to the picker's choice.
  state.stage = picker.atual() || state.stage;
  void buildAhead();
}
