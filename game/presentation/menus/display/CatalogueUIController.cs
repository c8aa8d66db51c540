using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Buys the seeds that are tapped on the shelf.</summary>
public sealed class CatalogueUIController
{
    private readonly Rectangle _shelf;
    private readonly ListComponentBinding _list;

    /// <summary>How many seeds could be bought when the player saw the shelf last. Whoever comes back finds the newest ones, which he buys most.</summary>
    private int _open = 1;

    public CatalogueUIController(ListComponentBinding list)
    {
        _list = list;
        _shelf = list.Object.Get<Rectangle>()!;
        list.OnItemClickEvent += Buy;
        Touch.FingerUp += ShowHow;
    }

    private List<ListItemComponentBinding> OpenSeeds =>
        _list.GetCurrentListItems().FindAll(static seed => UiUtils.uiContext.GetValue<string>(seed.ContextPath + ".state") == "unlocked");

    private static void Buy(ListItemButton item)
    {
        var id = UiUtils.uiContext.GetValue<string>(item.ContextPath + ".id");
        if (string.IsNullOrEmpty(id) || UiUtils.uiContext.GetValue<string>(item.ContextPath + ".type") != "crop")
        {
            return;
        }

        if (PlayerUtils.game.player.softCurrency < CropUtils.GetCropConfig(id).purchaseCost[0])
        {
            Refuse(item);
        }

        if (CropUtils.BuyCrop(id, 1, true) is { } seed && !CameraInputController.IsInView(seed.viewPosition))
        {
            AnimationUtils.CreateSowingAnimation(id, item.Object.Position, seed.viewPosition);
        }
    }

    /// <summary>Goes to the seed of a new level, which lies at the far end of the shelf.</summary>
    public void ShowNewSeed()
    {
        if (OpenSeeds.Count > _open)
        {
            ShowNewest();
        }

        _open = OpenSeeds.Count;
    }

    /// <summary>Begins at the first seed again, and goes on to the newest where a shelf of another length has no room for all.</summary>
    public void Rearrange()
    {
        var shelf = _shelf.Object.Get<ScrollView>()!;
        shelf.Stop();
        shelf.Content!.AnchoredPosition = Vector2.Zero;
        ShowNewest();
    }

    private void ShowNewest()
    {
        var shelf = _shelf.Object.Get<ScrollView>()!;
        if (OpenSeeds is [.., var newest] && newest.Object.Get<Rectangle>()! is var seed && !shelf.IsInView(seed))
        {
            shelf.ScrollIntoView(seed, seed.Area);
        }
    }

    /// <summary>Whoever drags a seed to a field learns that it finds one by itself.</summary>
    private void ShowHow(Finger finger)
    {
        if (!_shelf.Object.ActiveInHierarchy || Main.GetInstance().menuManager.activeMenu?.type != MenuType.InGame)
        {
            return;
        }

        var shelf = _shelf.ToScreen(_shelf.Area);
        if (shelf.Contains(finger.StartPosition) && finger.Position.Y > shelf.Top + shelf.Height)
        {
            FloatingTextManager.SayOver(new Vector3(Camera.Main.ScreenToWorld(finger.Position), 0), "Just tap a seed!");
        }
    }

    /// <summary>Shows what is missing, behind the window that says it: the price shakes, and the purse blushes.</summary>
    private static void Refuse(ListItemButton item)
    {
        item.Object.GetInChildren<Gesture>()?.Refuse();
        AnimationUtils.Purse?.Refuse();
    }
}
