using System.Numerics;

namespace Bake;

/// <summary>One picture as plain SVG without references to other files.</summary>
/// <param name="Name">Its path below the folder of art, without ending.</param>
/// <param name="File">Where it is drawn, for messages.</param>
/// <param name="Pivot">The placing point from 0 to 1 from the lower left; none for a thing that stands on the origin of its drawing.</param>
/// <param name="Border">Left, bottom, right and top borders that keep their size when the picture is stretched.</param>
/// <param name="Corner">The upper left corner of the drawn area.</param>
/// <param name="Size">The size of the drawn area.</param>
internal sealed record Picture(string Name, string File, string Svg, Vector2? Pivot, Vector4 Border, Vector2 Corner, Vector2 Size);
