/*
 * Layers sprites for the juicery's tank, moving parts and glass, and switches them with the
 * building's state. UpdateVisual picks sprites by level and recipe and shows the moving parts only
 * during a recipe, while Idle, Crafting and Ready choose the animator state.
 * BuildingViewController calls UpdateVisual first and then, if the status changed, one of those
 * three, so Idle has the last word on whether the tank is visible.
 */
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Animates the juicery. While it works, fruit bobs and bubbles rise in the juice behind the glass.</summary>
public sealed class JuiceryAnimationController : Component, IBuildingAnimationController
{
    /// <summary>The lowest level at which the juicery has a pipe.</summary>
    private const int PipeLevel = 4;

    public Animator animator = null!;

    public SpriteRenderer ground = null!;

    /// <summary>The juicery without its moving parts.</summary>
    public SpriteRenderer baseImage = null!;

    /// <summary>The image of the juice in the tank.</summary>
    public SpriteRenderer tank = null!;

    public List<SpriteRenderer> lines = [];

    public List<SpriteRenderer> shadows = [];

    public List<SpriteRenderer> fruits = [];

    public List<SpriteRenderer> bubbles = [];

    public List<SpriteRenderer> waves = [];

    public SpriteRenderer glass = null!;

    public SpriteRenderer pipe = null!;

    /// <summary>
    /// UpdateVisual only ever shows the tank, so hiding it here keeps old juice from staying
    /// visible in an idle or pooled building.
    /// </summary>
    public void Idle()
    {
        animator.Play("idle");
        tank.Object.SetActive(false);
    }

    public void Crafting() => animator.Play("working");

    /// <summary>
    /// Plays the same state as Idle but leaves the tank visible, so the finished juice can still be
    /// seen.
    /// </summary>
    public void Ready() => animator.Play("idle");

    public void UpdateVisual(Entity entity)
    {
        var sprites = BuildingVisualFactory.Instance;
        var building = entity.building.data;
        baseImage.Sprite = sprites.GetBodySprite("juicery", building.level);
        glass.Sprite = sprites.GetGlassSprite("juicery", building.level);
        pipe.Object.SetActive(building.level >= PipeLevel);

        // Without a recipe, the tank keeps its last content.
        var finishedRecipe = building.readyAmount > 0 ? building.readyRecipe : null;
        // The active recipe wins over finished products: with 2 products ready and a new recipe
        // running, the tank shows the new recipe's fruit.
        var shownRecipe = building.activeRecipe ?? finishedRecipe;
        if (shownRecipe != null)
        {
            // Only the first input determines the look, so a recipe needs at least one.
            var fruitId = shownRecipe.inputId[0];
            tank.Object.SetActive(true);
            tank.Sprite = sprites.GetTankSprite("juicery", fruitId, building.level);
            SetSprite(bubbles, sprites.GetBubbleSprite("juicery", fruitId, building.level));
            SetSprite(fruits, ProductVisualFactory.Instance.GetProductImage(fruitId));
        }

        var isWorking = building.activeRecipe != null;
        SetActive(bubbles, isWorking);
        SetActive(fruits, isWorking);
        SetActive(shadows, isWorking);
        SetActive(waves, isWorking);
    }

    /// <summary>
    /// Uses eight consecutive orders: for 10, the ground gets 10, the fruits 14 and the glass 17,
    /// in front of everything else.
    /// </summary>
    public void SetSortinglayer(int sortingOrder)
    {
        SetOrder([ground], sortingOrder);
        SetOrder([baseImage], sortingOrder + 1);
        SetOrder([tank, .. lines], sortingOrder + 2);
        SetOrder(shadows, sortingOrder + 3);
        SetOrder(fruits, sortingOrder + 4);
        SetOrder(bubbles, sortingOrder + 5);
        SetOrder([.. waves, pipe], sortingOrder + 6);
        SetOrder([glass], sortingOrder + 7);
    }

    private static void SetSprite(List<SpriteRenderer> renderers, Sprite sprite)
    {
        foreach (var renderer in renderers)
        {
            renderer.Sprite = sprite;
        }
    }

    private static void SetActive(List<SpriteRenderer> renderers, bool isActive)
    {
        foreach (var renderer in renderers)
        {
            renderer.Object.SetActive(isActive);
        }
    }

    private static void SetOrder(List<SpriteRenderer> renderers, int sortingOrder)
    {
        foreach (var renderer in renderers)
        {
            renderer.SortingOrder = sortingOrder;
        }
    }
}
