// The colours of a rocket's fire in every view. Stops run from the nozzle to the tip, or from the middle of a light to its rim.

/** From above. */
export const FIRE = {
  flame: [[0, 'rgba(255,246,220,0.95)'], [0.25, 'rgba(255,170,60,0.88)'], [0.7, 'rgba(255,60,26,0.38)'], [1, 'rgba(200,20,10,0)']],
  glow: [[0, 'rgba(255,120,50,0.85)'], [1, 'rgba(255,40,20,0)']],
  spark: '#FF6A2A',
} as const;

/** All that is seen of a rocket until its picture has come. */
export const STREAK = {
  head: '#FFF6D8',
  trace: [[0, 'rgba(255,220,120,0.95)'], [1, 'rgba(255,120,20,0)']],
  glow: [[0, 'rgba(255,190,80,0.9)'], [1, 'rgba(255,120,20,0)']],
} as const;

/** From the road, where one looks into it; its lights as red, green and blue. */
export const ROAD_FIRE = {
  flame: [[0, 'rgba(255,252,236,0.98)'], [0.18, 'rgba(255,196,90,0.92)'], [0.55, 'rgba(255,84,30,0.5)'], [1, 'rgba(190,24,10,0)']],
  heart: '255,250,230',
  glow: '255,150,60',
  ground: '255,130,50',
} as const;
