using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Lets the view follow a farm that has grown, softly and only while the player has nothing in hand and nothing to read: no field moves away from
/// under a finger, or from where a lesson points.
/// </summary>
/// <param name="place">Brings the view to where it belongs, at once.</param>
internal sealed class ViewGlide(Action place)
{
    /// <summary>Whoever taps one field after the other aims already at the next one.</summary>
    private const float SecondsOfRest = 0.7f;
    private const float Seconds = 1.6f;

    private (Vector3 Place, float Size) _from;
    private (Vector3 Place, float Size) _to;

    /// <summary>Since the player was busy the last time.</summary>
    private float _free;

    private static (Vector3 Place, float Size) View
    {
        get => (Camera.Main.Object.Position, Camera.Main.Size);
        set => (Camera.Main.Object.Position, Camera.Main.Size) = value;
    }

    /// <summary>Goes on for a frame; false when the view stays where it is.</summary>
    public bool Update(bool isFree)
    {
        var before = _free;
        _free = isFree ? MathF.Min(_free + Time.UnscaledDeltaTime, SecondsOfRest + Seconds) : 0;
        if (_free < SecondsOfRest || before == _free)
        {
            return false;
        }

        if (before < SecondsOfRest)
        {
            _from = View;
            place();
            _to = View;
        }

        var time = (_free - SecondsOfRest) / Seconds;
        var way = time * time * (3 - (2 * time));
        View = (Vector3.Lerp(_from.Place, _to.Place, way), float.Lerp(_from.Size, _to.Size, way));
        return _from != _to;
    }
}
