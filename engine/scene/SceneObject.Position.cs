using System.Numerics;

namespace Nexo;

/// <content>The position in the object tree and in the world.</content>
public sealed partial class SceneObject
{
    private readonly List<SceneObject> _children = [];
    private Vector3 _localPosition;
    private Vector3 _localAngles;
    private Vector3 _localScale = Vector3.One;
    private Matrix3x2 _worldMatrix = Matrix3x2.Identity;
    private float _worldZ;
    private bool _isWorldMatrixOutdated;

    public SceneObject? Parent { get; private set; }

    public IReadOnlyList<SceneObject> Children => _children;

    public int ChildCount => _children.Count;

    /// <summary>The component that determines the local position of a UI element, or null for other objects.</summary>
    internal UiTransform? UiTransform { get; set; }

    /// <summary>
    /// The index among the siblings, which determines the layout and drawing order, or -1 if the object is not in the scene.
    /// </summary>
    public int SiblingIndex => Siblings.IndexOf(this);

    public Vector3 LocalPosition
    {
        get
        {
            UiTransform?.UpdatePosition();
            return _localPosition;
        }

        set
        {
            if (UiTransform is { AwaitsLayout: true })
            {
                // The layout group sets x and y when it arranges its children.
                _localPosition.Z = value.Z;
                return;
            }

            if (LocalPosition != value)
            {
                _localPosition = value;
                UiTransform?.AdoptPosition(new Vector2(value.X, value.Y));
                InvalidateWorldMatrix();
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
                InvalidateWorldMatrix();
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
                InvalidateWorldMatrix();
            }
        }
    }

    public Vector3 Position
    {
        get
        {
            var world = WorldMatrix;
            return new Vector3(world.M31, world.M32, _worldZ);
        }

        set
        {
            if (Parent == null)
            {
                LocalPosition = value;
                return;
            }

            if (Matrix3x2.Invert(Parent.WorldMatrix, out var inverse))
            {
                LocalPosition = new Vector3(Vector2.Transform(new Vector2(value.X, value.Y), inverse), value.Z - Parent._worldZ);
            }
        }
    }

    /// <summary>The transformation from the units of this object to world units.</summary>
    public Matrix3x2 WorldMatrix
    {
        get
        {
            if (_isWorldMatrixOutdated)
            {
                ComputeWorldMatrix();
            }

            return _worldMatrix;
        }
    }

    private List<SceneObject> Siblings => Parent?._children ?? Scene.RootList;

    public SceneObject GetChild(int index) => _children[index];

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
        NotifyParentLayout();
        Parent = parent;
        _isOutsideScene = false;

        // Siblings now refers to the children of the new parent.
        Siblings.Add(this);
        InvalidateWorldMatrix();
        UiTransform?.Invalidate();
        NotifyParentLayout();
        Scene.MarkChanged();
        if (parent is { IsAlive: false })
        {
            Destroy();
        }

        RefreshActive();
    }

    public void MakeFirstSibling() => SetSiblingIndex(0);

    public void MakeLastSibling() => SetSiblingIndex(Siblings.Count - 1);

    public void SetSiblingIndex(int siblingIndex)
    {
        var currentIndex = SiblingIndex;
        var newIndex = Math.Max(0, Math.Min(siblingIndex, Siblings.Count - 1));
        if (currentIndex < 0 || currentIndex == newIndex)
        {
            return;
        }

        Siblings.RemoveAt(currentIndex);
        Siblings.Insert(newIndex, this);
        NotifyParentLayout();
        Scene.MarkChanged();
    }

    private static float ToRadians(float degrees) => degrees * (MathF.PI / 180);

    private void Detach()
    {
        Siblings.Remove(this);
        NotifyParentLayout();
        Parent = null;
        Scene.MarkChanged();
    }

    private void NotifyParentLayout() => Parent?.UiTransform?.OnChildrenChanged();

    /// <summary>Invalidates the world transformation of the object and its descendants.</summary>
    internal void InvalidateWorldMatrix()
    {
        if (_isWorldMatrixOutdated)
        {
            return;
        }

        _isWorldMatrixOutdated = true;
        foreach (var child in _children)
        {
            child.InvalidateWorldMatrix();
        }
    }

    /// <summary>Sets the local position. Called by the object's <see cref="UiTransform"/> after it has computed the layout.</summary>
    internal void SetComputedPosition(Vector2 position)
    {
        _localPosition.X = position.X;
        _localPosition.Y = position.Y;
    }

    private void ComputeWorldMatrix()
    {
        UiTransform?.UpdatePosition();
        _isWorldMatrixOutdated = false;
        var local = Matrix3x2.CreateScale(_localScale.X, _localScale.Y);
        if (_localAngles.Z != 0)
        {
            local *= Matrix3x2.CreateRotation(ToRadians(_localAngles.Z));
        }

        local.M31 = _localPosition.X;
        local.M32 = _localPosition.Y;
        if (Parent == null)
        {
            _worldMatrix = local;
            _worldZ = _localPosition.Z;
        }
        else
        {
            _worldMatrix = local * Parent.WorldMatrix;
            _worldZ = _localPosition.Z + Parent.Position.Z;
        }
    }
}
