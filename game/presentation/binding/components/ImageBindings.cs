using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Sets the sprite of an image.</summary>
public sealed class ImageBinding : ComponentBinding<Image, Sprite>
{
    /// <summary>Whether the image is resized to the original size of the sprite each time the sprite changes.</summary>
    public bool setNativeSize;

    protected override Sprite? LoadResource(string path) => Resources.FindSprite(path);

    protected override void OnValueChanged(Sprite? newValue)
    {
        component.Sprite = newValue;
        if (setNativeSize)
        {
            component.SetNativeSize();
        }
    }
}

/// <summary>Sets the sprite of an object in the world.</summary>
public sealed class SpriteBinding : ComponentBinding<SpriteRenderer, Sprite>
{
    protected override Sprite? LoadResource(string path) => Resources.FindSprite(path);

    protected override void OnValueChanged(Sprite? newValue) => component.Sprite = newValue;
}

/// <summary>Sets the colour of an image.</summary>
public sealed class ImageColorBinding : ComponentBinding<Image, Color>
{
    protected override void OnValueChanged(Color newValue) => component.Color = newValue;
}

/// <summary>Sets the material of an image, for example to display the image in greyscale.</summary>
public sealed class ImageMaterialBinding : ComponentBinding<Image, Material>
{
    protected override void OnValueChanged(Material newValue) => component.Material = newValue;
}

/// <summary>Displays a value from 0 to 1 as the fill level of a progress bar, without animation.</summary>
public sealed class ProgressBinding : ComponentBinding<Image, float>
{
    protected override void OnValueChanged(float newValue) => component.FillAmount = newValue;
}

/// <summary>Displays a value from 0 to 1 as the fill level of a progress bar, and animates its changes.</summary>
public sealed class ImageFillBinding : ComponentBinding<Image, float>
{
    /// <summary>The duration of the fill animation in seconds.</summary>
    public float fillAnimationLength = 0.3f;

    private float _fromValue;
    private float _targetValue;
    private float _progress;

    protected override void OnValueChanged(float newValue)
    {
        _fromValue = _targetValue;
        _targetValue = Math.Clamp(newValue, 0, 1);
        _progress = 0;
    }

    protected override void OnUpdate()
    {
        component.FillAmount = float.Lerp(_fromValue, _targetValue, _progress);
        _progress = fillAnimationLength > 0 ? MathF.Min(1, _progress + (Time.DeltaTime / fillAnimationLength)) : 1;
    }
}

/// <summary>Displays an item as available (0), locked (1) or visible but not clickable (2).</summary>
public sealed class DisabledItemBinding : ComponentBinding<Image, int>
{
    private const int Locked = 1;
    private const int NotPressable = 2;

    public SceneObject? lockImage;
    public Button? button;

    protected override void OnValueChanged(int newValue)
    {
        var isLocked = newValue == Locked;
        component.Color = isLocked ? Color.Black : Color.White;
        lockImage?.SetActive(isLocked);
        button?.IsInteractable = !isLocked && newValue != NotPressable;
    }
}
