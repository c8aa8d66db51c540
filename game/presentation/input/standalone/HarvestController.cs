using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Harvests the items that the player touches with the harvester, except animal pens. Used in scenes without an
/// <see cref="InputController"/>.
/// </summary>
public sealed class HarvestController : Component
{
    private Pool gamePool = null!;
    private Finger? _finger;
    private bool _isReleased;

    public SceneObject indicator = null!;

    /// <summary>Returns the topmost entity at a position, or null.</summary>
    public Entity? GetEntity(Vector3 worldPoint) => InputUtils.GetEntity(worldPoint);

    /// <summary>Returns the item on the tile at a position, or null if the tile is empty or a seed is flying in front of it.</summary>
    public Entity? GetItem(Vector3 worldPoint) => GetEntity(worldPoint) is { hasTile: true } tile ? InputUtils.GetItemOnTile(tile) : null;

    protected override void OnStart() => gamePool = Pools.sharedInstance.game!;

    protected override void OnEnabled()
    {
        Touch.FingerUpdated += OnFingerUpdated;
        Touch.FingerUp += OnFingerUp;
    }

    protected override void OnUpdate()
    {
        var isInUse = _finger != null && gamePool is { hasInputStatus: true, inputStatus.status: InputStatus.HARVESTER };
        indicator.SetActive(isInUse);
        if (isInUse)
        {
            Harvest(InputUtils.GetWorldPosition(_finger!));
        }

        // The finger is released only after it has harvested, so that even a short touch has an effect.
        if (_isReleased)
        {
            _finger = null;
            _isReleased = false;
        }
    }

    protected override void OnDisabled()
    {
        Touch.FingerUpdated -= OnFingerUpdated;
        Touch.FingerUp -= OnFingerUp;
    }

    private void OnFingerUpdated(Finger finger) => _finger = finger;

    private void OnFingerUp(Finger finger) => _isReleased = true;

    /// <summary>
    /// Harvests the plant or building at a position. At the end of the touch, also switches from harvesting back to selecting items.
    /// </summary>
    private void Harvest(Vector3 position)
    {
        indicator.Position = position;
        var item = GetItem(position);
        if (item != null && (item.hasCrop || item.hasBuilding))
        {
            item.isHarvest = true;
        }

        if (_isReleased)
        {
            gamePool.ReplaceInputStatus(InputStatus.GRID_SELECTING);
            AnalyticsUtils.SendHarvestEvent();
        }
    }
}
