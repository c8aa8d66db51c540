using System.Numerics;

namespace Nexo;

/// <content>The position in the object tree and in the world.</content>
public sealed partial class SceneObject
{
    private readonly List<SceneObject> _children = [];
    private Vector3 _localPosition;
    private Vector3 _localAngles;
    private Vector3 _localScale = Vector3.One;
    private Matrix3x2 _world = Matrix3x2.Identity;
    private float _worldZ;
    private bool _isMoved;

    public SceneObject? Parent { get; private set; }

    public IReadOnlyList<SceneObject> Children => _children;

    public int ChildCount => _children.Count;

    /// <summary>The rectangle that determines the local position of a UI element, or null.</summary>
    internal Rectangle? Rectangle { get; set; }

    /// <summary>
    /// The index among the siblings, which determines the layout and drawing order, or -1 if the object is not in the scene.
    /// </summary>
    public int SiblingIndex => Siblings.IndexOf(this);

    public Vector3 LocalPosition
    {
        get
        {
            Rectangle?.Settle();
            return _localPosition;
        }

        set
        {
            if (Rectangle is { AwaitsLayout: true })
            {
                _localPosition.Z = value.Z;
                return;
            }

            if (LocalPosition != value)
            {
                _localPosition = value;
                Rectangle?.TakePlace(new Vector2(value.X, value.Y));
                Moved();
            }
        }
    }

    /// <summary>The rotation as Euler angles, in degrees. Sprites rotate around the z axis.</summary>
    public Vector3 LocalAngles
    {
        get => _localAngles;
        set
        {
            if (_localAngles != value)
            {
                _localAngles = value;
                Moved();
            }
        }
    }

    /// <summary>The scale relative to the parent. A negative x value mirrors the object.</summary>
    public Vector3 LocalScale
    {
        get => _localScale;
        set
        {
            if (_localScale != value)
            {
                _localScale = value;
                Moved();
            }
        }
    }

    public Vector3 Position
    {
        get
        {
            var world = World;
            return new Vector3(world.M31, world.M32, _worldZ);
        }

        set
        {
            if (Parent == null)
            {
                LocalPosition = value;
                return;
            }

            if (Matrix3x2.Invert(Parent.World, out var inverse))
            {
                LocalPosition = new Vector3(Vector2.Transform(new Vector2(value.X, value.Y), inverse), value.Z - Parent._worldZ);
            }
        }
    }

    /// <summary>The transformation from the units of this object to world units.</summary>
    public Matrix3x2 World
    {
        get
        {
            if (_isMoved)
            {
                ComputeWorld();
            }

            return _world;
        }
    }

    private List<SceneObject> Siblings => Parent?._children ?? Scene.RootList;

    public SceneObject Child(int index) => _children[index];

    /// <summary>
    /// Moves the object below another object, or to the root of the scene. Its local position, rotation and scale do not change.
    /// </summary>
    /// <remarks>If the new parent has been destroyed, the object is destroyed as well. Destroyed objects are not moved.</remarks>
    public void SetParent(SceneObject? parent)
    {
        MainThread.VerifyAccess("SceneObject.SetParent");
        if (!IsAlive)
        {
            return;
        }

        for (var ancestor = parent; ancestor != null; ancestor = ancestor.Parent)
        {
            if (ancestor == this)
            {
                throw new ArgumentException($"Cannot move '{Name}' below itself.", nameof(parent));
            }
        }

        Siblings.Remove(this);
        RefreshLayoutAbove();
        Parent = parent;
        _isAsleep = false;
        Siblings.Add(this);
        Moved();
        Rectangle?.Forget();
        RefreshLayoutAbove();
        Scene.Changed();
        if (parent is { IsAlive: false })
        {
            Destroy();
        }

        RefreshActive();
    }

    public void MoveToFirst() => MoveTo(0);

    public void MoveToLast() => MoveTo(Siblings.Count - 1);

    public void MoveTo(int siblingIndex)
    {
        var currentIndex = SiblingIndex;
        var newIndex = Math.Max(0, Math.Min(siblingIndex, Siblings.Count - 1));
        if (currentIndex < 0 || currentIndex == newIndex)
        {
            return;
        }

        Siblings.RemoveAt(currentIndex);
        Siblings.Insert(newIndex, this);
        RefreshLayoutAbove();
        Scene.Changed();
    }

    private static float Radians(float degrees) => degrees * (MathF.PI / 180);

    private void Detach()
    {
        Siblings.Remove(this);
        RefreshLayoutAbove();
        Parent = null;
        Scene.Changed();
    }

    private void RefreshLayoutAbove() => Parent?.Rectangle?.ChildrenChanged();

    /// <summary>Invalidates the world transformation of the object and its descendants.</summary>
    internal void Moved()
    {
        if (_isMoved)
        {
            return;
        }

        _isMoved = true;
        foreach (var child in _children)
        {
            child.Moved();
        }
    }

    /// <summary>Sets the local position that the rectangle has computed.</summary>
    internal void Settle(Vector2 position)
    {
        _localPosition.X = position.X;
        _localPosition.Y = position.Y;
    }

    private void ComputeWorld()
    {
        Rectangle?.Settle();
        _isMoved = false;
        var local = Matrix3x2.CreateScale(_localScale.X, _localScale.Y);
        if (_localAngles.Z != 0)
        {
            local *= Matrix3x2.CreateRotation(Radians(_localAngles.Z));
        }

        local.M31 = _localPosition.X;
        local.M32 = _localPosition.Y;
        if (Parent == null)
        {
            _world = local;
            _worldZ = _localPosition.Z;
        }
        else
        {
            _world = local * Parent.World;
            _worldZ = _localPosition.Z + Parent.Position.Z;
        }
    }
}
