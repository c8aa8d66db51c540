using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>A harvester for scenes without an <see cref="InputController"/>: it follows the finger while the harvester is in use. Pens are left alone.</summary>
public sealed class HarvestController : Component
{
    private Pool gamePool = null!;

    public SceneObject indicator = null!;

    protected override void OnStart() => gamePool = Pools.sharedInstance.game!;

    protected override void OnEnabled()
    {
        Touch.FingerHeld += Follow;
        Touch.FingerUp += PutAway;
    }

    protected override void OnDisabled()
    {
        Touch.FingerHeld -= Follow;
        Touch.FingerUp -= PutAway;
    }

    private bool IsInUse() => gamePool.inputStatus.status == InputStatus.HARVESTER;

    private void Follow(Finger finger)
    {
        indicator.SetActive(IsInUse());
        if (IsInUse())
        {
            indicator.Position = InputUtils.GetWorldPosition(finger);
            if (InputUtils.GetItem(finger) is { } item && (item.hasCrop || item.hasBuilding))
            {
                item.isHarvest = true;
            }
        }
    }

    private void PutAway(Finger finger)
    {
        if (IsInUse())
        {
            indicator.SetActive(false);
            gamePool.ReplaceInputStatus(InputStatus.GRID_SELECTING);
            AnalyticsUtils.SendHarvestEvent();
        }
    }
}
