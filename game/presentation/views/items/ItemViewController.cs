using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The base of what stands on the board: it is drawn by its row, comes down softly when it is dropped, and answers to a touch.</summary>
public abstract class ItemViewController : ViewController
{
    private const int OrdersOfARow = 10;
    private Tween? _growing;
    private MatchLight? _light;
    private bool _isHeld;
    private bool _isFalling;

    /// <summary>Everything that moves when the item is pressed or dropped.</summary>
    public Swing body = null!;

    /// <summary>A soft shade: the farm stays a farm while something is carried over it.</summary>
    public Color disabledColor = new(0.9f, 0.9f, 0.88f);

    /// <summary>The entity moves at once; what one sees follows.</summary>
    public override Vector3 position
    {
        get => base.position;
        set
        {
            var away = base.position - value;
            base.position = value;
            if (_isFalling)
            {
                _isFalling = false;
                body.FallFrom(away);
            }
        }
    }

    /// <summary>The order of the item's row, from which its parts count; none while it is on no board.</summary>
    protected int? RowOrder =>
        entity.gridElement is { gridEntity: { } board, origin: var origin } ? (board.gridConfig.gridSize.y - origin.y) * OrdersOfARow : null;

    public override void Show(bool animated)
    {
        base.Show(animated);
        CreateAnimation();
    }

    private float FullSize => _isHeld ? SelectionSystem.SelectedScale : 1;

    /// <summary>Pops out of the ground, or up in the hand.</summary>
    public void CreateAnimation()
    {
        Object.LocalScale = Vector3.Zero;
        Grow(FullSize, 0.2f).WithEase(Ease.OutBack);
    }

    /// <summary>Leaves out what is left of the appearance.</summary>
    public void Arrive()
    {
        _growing?.Cancel();
        Object.LocalScale = new Vector3(FullSize);
    }

    /// <summary>Gives way a little, as an answer to a finger.</summary>
    public void Answer() => body.Press(0.12f);

    /// <summary>Says whether the item in the player's hand merges with this one: then the ground below it shines.</summary>
    public void Invite(bool isMatch)
    {
        if (isMatch)
        {
            _light ??= MatchLight.Below(Object);
            _light.Cover(entity.gridElement.gridEntity!.gridConfig.tileSize * entity.gridElement.size);
            body.Press(0.15f);
        }

        _light?.Object.SetActive(isMatch);
    }

    public override void MoveToSortingLayer(string layerName)
    {
        // The veil of a lesson must not lie over what the player holds.
        var isVeiled = layerName == SortingLayers.Foreground && Main.tutorialController is { isRunning: true };
        base.MoveToSortingLayer(isVeiled ? SortingLayers.Interface : layerName);
        _isFalling = _isHeld && layerName == SortingLayers.Default;
        _isHeld = layerName == SortingLayers.Foreground;

        // The hand decides how large the item is from now on.
        _growing?.Cancel();
        if (_isHeld)
        {
            body.Lift();
        }
    }

    public override void Reset()
    {
        base.Reset();
        if (_isHeld)
        {
            base.MoveToSortingLayer(SortingLayers.Default);
        }

        body.Rest();
        Tweens.Cancel(Object);
        _isHeld = _isFalling = false;
        SetActiveColor(true);
        Invite(false);
    }

    /// <summary>Grows for a moment, as a reward.</summary>
    protected void Swell(float scale, float seconds) => Grow(scale, seconds).OnComplete(() => Grow(FullSize, seconds));

    private Tween Grow(float scale, float seconds) => _growing = Tweens.Scale(Object, new Vector3(scale), seconds);
}
