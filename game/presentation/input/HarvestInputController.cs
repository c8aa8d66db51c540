using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Harvests all items that the player touches with the harvester.</summary>
public sealed class HarvestInputController : IInputController
{
    /// <summary>The maximum distance that a finger may move during a tap, in pixels.</summary>
    private const float Shaking = 40;
    private const float ShowSeconds = 1.1f;
    private const float SwingWidth = 700;

    /// <summary>The maximum distance between two harvested points in world units. Must be smaller than a tile.</summary>
    private const float Cut = 0.8f;

    private readonly CameraInputController cameraController;
    private readonly SceneObject indicator;
    private string previousIndicatorType = "x1";
    private bool _isSwung;
    private Vector3 _last;

    public HarvestInputController(InputController inputController, CameraInputController cameraController)
    {
        this.cameraController = cameraController;
        indicator = ObjectPool.GetInstance().GetObject("harvestIndicator")!;
        indicator.SetActive(false);
        indicator.SetParent(inputController.Object);
    }

    private static Pool GamePool => Pools.sharedInstance.game!;

    public void OnFingerDown(Finger finger)
    {
        _isSwung = false;
        _last = InputUtils.GetWorldPosition(finger);
        Tweens.Cancel(indicator);
        SessionUtils.InitHarvestData();
        GamePool.ReplaceInputStatus(InputStatus.HARVESTER);
        AnalyticsUtils.SendUIEvent("harvester", "ingame_menu");
    }

    public void OnFingerDrag(Finger finger)
    {
        var place = InputUtils.GetWorldPosition(finger);
        _isSwung |= Vector2.Distance(finger.Position, finger.StartPosition) > Shaking;
        indicator.Position = place;
        indicator.SetActive(true);
        ShowMultiplier(ProductUtils.CurrentHarvestMultiplier());
        Sweep(place);
        cameraController.FollowTool(finger, place);
    }

    public void OnFingerUp(Finger finger)
    {
        GamePool.ReplaceInputStatus(InputStatus.GRID_SELECTING);
        AnalyticsUtils.SendHarvestEvent();
        indicator.SetActive(false);
        if (!_isSwung && !finger.IsLost)
        {
            ShowSwing(finger.StartPosition);
        }
    }

    /// <summary>
    /// Harvests everything between the previous position and the current one, because a fast finger moves several tiles per frame.
    /// </summary>
    private void Sweep(Vector3 place)
    {
        var steps = Math.Max(1, (int)MathF.Ceiling(Vector3.Distance(_last, place) / Cut));
        for (var i = 1; i <= steps; i++)
        {
            var point = Vector3.Lerp(_last, place, (float)i / steps);
            var item = InputUtils.GetItem(point);
            if (item != null && (item.hasCrop || item.hasBuilding || item.hasAnimal))
            {
                item.isHarvest = true;
            }
        }

        _last = place;
    }

    /// <summary>Demonstrates the harvester by moving it over the farm without harvesting. Shown to players who only tap it.</summary>
    private void ShowSwing(Vector2 start)
    {
        indicator.SetActive(true);
        Tweens.Value(0, 1, ShowSeconds, Move, indicator).Eased(Ease.InOutSine).OnComplete(() => indicator.SetActive(false));

        void Move(float progress)
        {
            var offset = new Vector2(-progress, 0.6f * MathF.Sin(progress * MathF.PI * 0.75f)) * SwingWidth;
            indicator.Position = new Vector3(Camera.Main.ScreenToWorld(start + offset), 0);
        }
    }

    private void ShowMultiplier(int multiplier)
    {
        var (type, sprite) = multiplier switch
        {
            >= 4 => ("x4", "collectX4"),
            2 => ("x2", "collectX2"),
            1 => ("x1", "collectX1"),
            _ => (previousIndicatorType, ""),
        };
        if (type != previousIndicatorType)
        {
            previousIndicatorType = type;
            indicator.GetInChildren<SpriteRenderer>(includeInactive: true)!.Sprite = UtilVisualFactory.Instance.GetSprite(sprite);
        }
    }
}
