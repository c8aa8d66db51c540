using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays a building: its construction, its current work and its finished products.</summary>
public sealed class BuildingViewController : ItemViewController
{
    /// <summary>The sorting orders within the building, as the template defines them.</summary>
    private readonly Dictionary<Renderer, int> baseSortingOrders = [];
    private string animationStatus = "";
    private Countdown _countdown;
    private Look? _shown;

    /// <summary>
    /// The construction site. Its first child is the animated building, which replaces it when the construction is finished.
    /// </summary>
    public SpriteRenderer visual = null!;

    public SceneObject progressContainer = null!;

    public SpriteProgress progress = null!;

    public WorldLabel progressText = null!;

    public WorldLabel constructionProgressText = null!;

    public SceneObject constructionProgressContainer = null!;

    /// <summary>A preview of the finished building, shown during its construction.</summary>
    public SpriteRenderer plan = null!;

    public SceneObject readyContainer = null!;

    public SpriteRenderer readyProduct = null!;

    public ParticleSystem readyParticle = null!;

    private SceneObject House => visual.Object.GetChild(0);

    private IBuildingAnimationController Moving => House.Get<IBuildingAnimationController>()!;

    public override void Show(bool animated)
    {
        base.Show(animated);
        ObjectPool.GetInstance().GetObject(entity.building.data.id)!.SetParent(visual.Object);
        (_shown, _countdown) = (null, new Countdown());
        SetSortingOrder();
        UpdateVisual();
        SetActiveColor(true);
    }

    public override void Reset()
    {
        base.Reset();
        animationStatus = "";
        visual.Color = Color.White;
        visual.Object.LocalScale = Vector3.One;
        Moving.Idle();
        ObjectPool.GetInstance().ReturnObject(House);
    }

    /// <summary>Updates everything that has changed. Called in each frame.</summary>
    public void UpdateVisual()
    {
        var building = entity.building.data;
        var look = new Look(building);
        if (look != _shown)
        {
            if (_shown is { IsUnderConstruction: true } && !look.IsUnderConstruction)
            {
                CreateAnimation();
                AnimationUtils.CreateArrivalEffect(entity);
            }

            _shown = look;
            ShowFinished(!building.isUnderConstruction);
            if (!building.isUnderConstruction)
            {
                ShowWork(building);
            }
        }

        UpdateTimer();
    }

    /// <summary>Updates the remaining time of the construction or of the current recipe.</summary>
    public void UpdateTimer()
    {
        var building = entity.building.data;
        if (building.isUnderConstruction)
        {
            _countdown.Show(constructionProgressText, BuildingUtils.GetBuildingConfig(building.id).constructionTime - building.timer);
            return;
        }

        progressContainer.SetActive(building.activeRecipe != null);
        if (building.activeRecipe is { } recipe)
        {
            var elapsed = building.timer + (recipe.requiredTime * (recipe.outputAmount[0] - building.activeAmount));
            var total = (float)recipe.requiredTime * recipe.outputAmount[0];
            progress.SetValue(elapsed / total);
            _countdown.Show(progressText, total - elapsed);
        }
    }

    /// <summary>Scales the icon above the building up and down while the building has finished products and no work.</summary>
    public void AnimateReadyIcon() => Tweens.Scale(readyContainer, new Vector3(1.025f), 0.5f).OnComplete(
        () => Tweens.Scale(readyContainer, new Vector3(0.975f), 0.5f).OnComplete(() =>
        {
            if (animationStatus == "ready")
            {
                AnimateReadyIcon();
            }
        }));

    public override void SetSortingOrder()
    {
        if (RowOrder is { } row)
        {
            foreach (var (part, order) in baseSortingOrders)
            {
                part.SortingOrder = row + order + 1;
            }

            Moving.SetSortinglayer(row + 1);
        }
    }

    public override void SetActiveColor(bool value)
    {
        // Parts that were hidden when the item was dimmed or restored may have the wrong colour, so all parts are restored.
        foreach (var part in Object.GetAllInChildren<SpriteRenderer>(includeInactive: value))
        {
            part.Color = value ? Color.White : disabledColor;
        }
    }

    /// <summary>Presses the building down briefly after a merge.</summary>
    public void UpgradeAnimation() => body.Press(0.25f);

    protected override void OnCreated()
    {
        foreach (var part in Object.GetAllInChildren<Renderer>(includeInactive: true))
        {
            baseSortingOrders.Add(part, part.SortingOrder);
        }
    }

    private void ShowFinished(bool isFinished)
    {
        visual.Enabled = !isFinished;
        House.SetActive(isFinished);
        constructionProgressContainer.SetActive(!isFinished);
        if (!isFinished)
        {
            Tweens.Cancel(visual.Object);
            visual.Sprite = BuildingVisualFactory.Instance.GetBuildingSprite("underconstruction", 1);
            plan.Sprite = BuildingVisualFactory.Instance.GetBuildingSprite(entity.building.data.id, 1);
            progressContainer.SetActive(false);
            readyContainer.SetActive(false);
        }
    }

    private void ShowWork(BuildingGridData building)
    {
        Moving.UpdateVisual(entity);
        ShowProducts(building);
        var status = building.activeRecipe != null ? "crafting" : building.readyAmount > 0 ? "ready" : "idle";
        if (status != animationStatus)
        {
            animationStatus = status;
            Play(status);
        }
    }

    private void ShowProducts(BuildingGridData building)
    {
        readyContainer.SetActive(building.readyAmount > 0);
        if (building.readyRecipe is { } recipe && building.readyAmount > 0)
        {
            readyProduct.Sprite = ProductVisualFactory.Instance.GetProductImage(recipe.outputId[0]);
            readyParticle.Object.SetActive(building.activeAmount == 0);
            readyParticle.ShowFullness(building.readyAmount / (float)(building.readyAmount + building.activeAmount));
        }
        else
        {
            Tweens.Cancel(readyContainer);
        }
    }

    private void Play(string status)
    {
        switch (status)
        {
            case "crafting":
                Moving.Crafting();
                break;
            case "idle":
                Moving.Idle();
                break;
            default:
                Moving.Ready();
                Tweens.Cancel(readyContainer);
                AnimateReadyIcon();
                break;
        }
    }

    /// <summary>All values that determine how the building looks.</summary>
    private readonly record struct Look(int Level, bool IsUnderConstruction, RecipeData? Active, RecipeData? Ready, int ReadyAmount, int ActiveAmount)
    {
        public Look(BuildingGridData building)
            : this(building.level, building.isUnderConstruction, building.activeRecipe, building.readyRecipe, building.readyAmount, building.activeAmount)
        {
        }
    }
}
