using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Base class of the views of board items. Sorts items by row, drops them softly, and animates them when they are touched.
/// </summary>
public abstract class ItemViewController : ViewController
{
    /// <summary>The number of sorting orders reserved for the items in each row of the board.</summary>
    internal const int SortingOrdersPerRow = 10;

    private Tween? _scaleTween;
    private MergeHighlight? _mergeHighlight;
    private bool _isHeld;
    private bool _isDropped;

    /// <summary>The part of the item that moves when the item is pressed or dropped.</summary>
    public SquashAnimation body = null!;

    /// <summary>The colour of dimmed items. It is light, so that the farm does not look dark while the player drags an item.</summary>
    public Color disabledColor = new(0.9f, 0.9f, 0.88f);

    /// <summary>The position of the item. If the item has just been dropped, its body falls from the old position to the new one.</summary>
    public override Vector3 position
    {
        get => base.position;
        set
        {
            var oldOffset = base.position - value;
            base.position = value;
            if (_isDropped)
            {
                _isDropped = false;
                body.DropFrom(oldOffset);
            }
        }
    }

    /// <summary>The lowest sorting order in the item's row of the board, or null if the item is not on a board.</summary>
    protected int? RowSortingOrder
    {
        get
        {
            var item = entity.gridElement;
            if (item?.gridEntity == null)
            {
                return null;
            }

            var rowsBehind = item.gridEntity.gridConfig.gridSize.y - item.origin.y;
            return rowsBehind * SortingOrdersPerRow;
        }
    }

    public override void Show(bool animated)
    {
        base.Show(animated);
        CreateAnimation();
    }

    private float NormalScale => _isHeld ? SelectionSystem.SelectedScale : 1;

    /// <summary>Animates the item growing from nothing to its normal size, or to a larger size if the player is holding it.</summary>
    public void CreateAnimation()
    {
        Object.LocalScale = Vector3.Zero;
        ScaleTo(NormalScale, 0.2f).WithEase(Ease.OutBack);
    }

    /// <summary>Ends the animation of <see cref="CreateAnimation"/> immediately.</summary>
    public void SkipCreateAnimation()
    {
        _scaleTween?.Cancel();
        Object.LocalScale = new Vector3(NormalScale);
    }

    /// <summary>Presses the item down slightly, as feedback for a touch.</summary>
    public void AnimateTouch() => body.Squash(strength: 0.12f);

    /// <summary>Shows or hides the highlight below the item. The highlight means that the dragged item can merge with this item.</summary>
    public void SetMergeHighlight(bool isMatch)
    {
        if (isMatch)
        {
            var tileSize = entity.gridElement.gridEntity!.gridConfig.tileSize;
            _mergeHighlight ??= MergeHighlight.CreateBelow(Object);
            _mergeHighlight.SetTileSize(tileSize * entity.gridElement.size);
            body.Squash(strength: 0.15f);
        }

        _mergeHighlight?.Object.SetActive(isMatch);
    }

    public override void MoveToSortingLayer(string layerName)
    {
        var wasHeld = _isHeld;
        _isHeld = layerName == SortingLayers.Foreground;
        _isDropped = wasHeld && layerName == SortingLayers.Default;

        // The dark overlay of a tutorial must not cover the dragged item.
        var mustBeAboveTutorial = _isHeld && Main.tutorialController is { isRunning: true };
        base.MoveToSortingLayer(mustBeAboveTutorial ? SortingLayers.Ui : layerName);

        // From now on, the selection effect controls the item's size, so a running animation must not change it.
        _scaleTween?.Cancel();
        if (_isHeld)
        {
            body.Lift();
        }
    }

    public override void SetActiveColor(bool value)
    {
        // Sprites that were hidden when the item was dimmed or restored may have the wrong colour, so all sprites are restored.
        foreach (var renderer in Object.GetAllInChildren<SpriteRenderer>(includeInactive: value))
        {
            renderer.Color = value ? Color.White : disabledColor;
        }
    }

    public override void Reset()
    {
        base.Reset();
        if (_isHeld)
        {
            // This class's own method would treat the change as a drop.
            base.MoveToSortingLayer(SortingLayers.Default);
        }

        body.StopAndReset();
        Tweens.Cancel(Object);
        _isHeld = false;
        _isDropped = false;
        SetActiveColor(true);
        SetMergeHighlight(false);
    }

    /// <summary>Briefly enlarges the item, as positive feedback.</summary>
    protected void Pulse(float scale, float seconds) => ScaleTo(scale, seconds).OnComplete(() => ScaleTo(NormalScale, seconds));

    private Tween ScaleTo(float scale, float seconds)
    {
        _scaleTween = Tweens.Scale(Object, new Vector3(scale), seconds);
        return _scaleTween;
    }
}
