using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Catches a flying seed.</summary>
public sealed class FloatingInputController : IInputController
{
    private const float Speed = 30;

    public void OnFingerDown(Finger finger) => ActivateFlyingSeed(InputUtils.GetFloatingObject(finger));

    public void OnFingerDrag(Finger finger)
    {
    }

    public void OnFingerUp(Finger finger)
    {
    }

    /// <summary>Lets a seed fly to a free tile and grow there into something unknown; without a free tile it flies on.</summary>
    public void ActivateFlyingSeed(Entity? flyingSeedE)
    {
    }
}
