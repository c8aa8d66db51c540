/*
 * Adds 21 degrees per second of unscaled time to the object's z angle, so half a second turns it
 * 10.5 degrees.
 */
using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Turns its object slowly.</summary>
internal sealed class Turning : Component
{
    private const float DegreesEachSecond = 21;

    protected override void OnUpdate() => Object.LocalAngles += new Vector3(0, 0, DegreesEachSecond * Time.UnscaledDeltaTime);
}
