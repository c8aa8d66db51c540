using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Harvests all items over which the player drags the harvester, a tool on the seed shelf.</summary>
public sealed class HarvestInputController : IInputController
{
    /// <summary>The maximum distance that a finger may move during a tap, in pixels.</summary>
    private const float MaxTapMovement = 40;
    private const float DemonstrationDuration = 1.1f;
    private const float DemonstrationWidth = 700;

    /// <summary>
    /// The maximum distance, in world units, between the points along the finger's path at which items are harvested. Must be smaller than
    /// a tile, so that no tile is skipped.
    /// </summary>
    private const float MaxStepLength = 0.8f;

    private readonly CameraInputController cameraController;
    private readonly SceneObject indicator;
    private string previousIndicatorType = "x1";
    private bool _hasMoved;
    private Vector3 _lastPosition;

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
        _hasMoved = false;
        _lastPosition = InputUtils.GetWorldPosition(finger);
        Tweens.Cancel(indicator);
        SessionUtils.InitHarvestData();
        GamePool.ReplaceInputStatus(InputStatus.HARVESTER);
        AnalyticsUtils.SendUIEvent("harvester", "ingame_menu");
    }

    public void OnFingerDrag(Finger finger)
    {
        var position = InputUtils.GetWorldPosition(finger);
        _hasMoved |= Vector2.Distance(finger.Position, finger.StartPosition) > MaxTapMovement;
        indicator.Position = position;
        indicator.SetActive(true);
        ShowMultiplier(ProductUtils.CurrentHarvestMultiplier());
        HarvestPathTo(position);
        cameraController.ScrollForTool(finger, position);
    }

    public void OnFingerUp(Finger finger)
    {
        GamePool.ReplaceInputStatus(InputStatus.GRID_SELECTING);
        AnalyticsUtils.SendHarvestEvent();
        indicator.SetActive(false);
        if (!_hasMoved && !finger.IsCanceled)
        {
            ShowDemonstration(finger.StartPosition);
        }
    }

    /// <summary>
    /// Harvests everything between the previous position and the current one, because a fast finger can cross several tiles in one frame.
    /// </summary>
    private void HarvestPathTo(Vector3 position)
    {
        var stepCount = Math.Max(1, (int)MathF.Ceiling(Vector3.Distance(_lastPosition, position) / MaxStepLength));
        for (var i = 1; i <= stepCount; i++)
        {
            var point = Vector3.Lerp(_lastPosition, position, (float)i / stepCount);
            var item = InputUtils.GetItem(point);
            if (item != null && (item.hasCrop || item.hasBuilding || item.hasAnimal))
            {
                item.isHarvest = true;
            }
        }

        _lastPosition = position;
    }

    /// <summary>
    /// Moves the harvester over the farm without harvesting anything, to show players who only tap the harvester that they must drag it.
    /// </summary>
    private void ShowDemonstration(Vector2 startPosition)
    {
        indicator.SetActive(true);
        Tweens.Value(0, 1, DemonstrationDuration, Move, indicator).WithEase(Ease.InOutSine).OnComplete(() => indicator.SetActive(false));

        // The harvester moves to the left. It rises in a low arc and sinks again slightly.
        void Move(float progress)
        {
            const float ArcHeight = 0.6f;
            const float ArcAngle = 0.75f * MathF.PI;
            var offset = new Vector2(-progress, ArcHeight * MathF.Sin(progress * ArcAngle)) * DemonstrationWidth;
            indicator.Position = new Vector3(Camera.Main.ScreenToWorld(startPosition + offset), 0);
        }
    }

    private void ShowMultiplier(int multiplier)
    {
        (string Type, string SpriteName)? newIndicator = multiplier switch
        {
            >= 4 => ("x4", "collectX4"),
            2 => ("x2", "collectX2"),
            1 => ("x1", "collectX1"),
            _ => null,
        };

        // If there is no image for the multiplier, the previous image stays.
        if (newIndicator is not { } shownIndicator || shownIndicator.Type == previousIndicatorType)
        {
            return;
        }

        previousIndicatorType = shownIndicator.Type;
        var sprite = UtilVisualFactory.Instance.GetSprite(shownIndicator.SpriteName);
        indicator.GetInChildren<SpriteRenderer>(includeInactive: true)!.Sprite = sprite;
    }
}
