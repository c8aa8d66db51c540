using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Harvests whatever the tool in the player's hand passes over.</summary>
public sealed class HarvestInputController : IInputController
{
    /// <summary>Pixels that a finger may shake while it taps.</summary>
    private const float Shaking = 40;
    private const float ShowSeconds = 1.1f;
    private const float SwingWidth = 700;

    /// <summary>World units between two places where the tool cuts; a tile is larger.</summary>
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
        if (!_isSwung && !finger.IsCanceled)
        {
            ShowSwing(finger.StartPosition);
        }
    }

    /// <summary>A quick hand is several tiles further in the next frame, and means those between as well.</summary>
    private void Sweep(Vector3 place)
    {
        var cuts = Math.Max(1, (int)MathF.Ceiling(Vector3.Distance(_last, place) / Cut));
        for (var i = 1; i <= cuts; i++)
        {
            if (InputUtils.GetItem(Vector3.Lerp(_last, place, (float)i / cuts)) is { } item && (item.hasCrop || item.hasBuilding || item.hasAnimal))
            {
                item.isHarvest = true;
            }
        }

        _last = place;
    }

    /// <summary>Whoever only taps the tool sees how it wants to be used: it sweeps once over the farm, without harvesting.</summary>
    private void ShowSwing(Vector2 start)
    {
        indicator.SetActive(true);
        Tweens.Value(0, 1, ShowSeconds, time =>
        {
            var way = new Vector2(-time, 0.6f * MathF.Sin(time * MathF.PI * 0.75f)) * SwingWidth;
            indicator.Position = new Vector3(Camera.Main.ScreenToWorld(start + way), 0);
        }, indicator).WithEase(Ease.InOutSine).OnComplete(() => indicator.SetActive(false));
    }

    private void ShowMultiplier(int multiplier)
    {
        var (type, picture) = multiplier switch
        {
            >= 4 => ("x4", "collectX4"),
            2 => ("x2", "collectX2"),
            1 => ("x1", "collectX1"),
            _ => (previousIndicatorType, ""),
        };
        if (type != previousIndicatorType)
        {
            previousIndicatorType = type;
            indicator.GetInChildren<SpriteRenderer>(includeInactive: true)!.Sprite = UtilVisualFactory.Instance.GetSprite(picture);
        }
    }
}
