using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Harvests whatever the tool in the player's hand passes over.</summary>
public sealed class HarvestInputController : IInputController
{
    private readonly CameraInputController cameraController;
    private readonly SceneObject indicator;
    private string previousIndicatorType = "x1";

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
        SessionUtils.InitHarvestData();
        GamePool.ReplaceInputStatus(InputStatus.HARVESTER);
        AnalyticsUtils.SendUIEvent("harvester", "ingame_menu");
    }

    public void OnFingerDrag(Finger finger)
    {
        var place = InputUtils.GetWorldPosition(finger);
        indicator.Position = place;
        indicator.SetActive(true);
        ShowMultiplier(ProductUtils.CurrentHarvestMultiplier());
        if (InputUtils.GetItem(place) is { } item && (item.hasCrop || item.hasBuilding || item.hasAnimal))
        {
            item.isHarvest = true;
        }

        cameraController.FollowTool(finger, place);
    }

    public void OnFingerUp(Finger finger)
    {
        GamePool.ReplaceInputStatus(InputStatus.GRID_SELECTING);
        AnalyticsUtils.SendHarvestEvent();
        indicator.SetActive(false);
    }

    private void ShowMultiplier(int multiplier)
    {
        var (type, picture) = multiplier switch
        {
            4 => ("x4", "collectX4"),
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
