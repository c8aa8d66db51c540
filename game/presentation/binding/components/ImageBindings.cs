using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Shows a picture.</summary>
public sealed class ImageBinding : ComponentBinding<Image, Sprite>
{
    /// <summary>Lets the image take the size that each picture was drawn for.</summary>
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

/// <summary>Shows a picture that stands in the world.</summary>
public sealed class SpriteBinding : ComponentBinding<SpriteRenderer, Sprite>
{
    protected override Sprite? LoadResource(string path) => Resources.FindSprite(path);

    protected override void OnValueChanged(Sprite? newValue) => component.Sprite = newValue;
}

/// <summary>Colours a picture.</summary>
public sealed class ImageColorBinding : ComponentBinding<Image, Color>
{
    protected override void OnValueChanged(Color newValue) => component.Color = newValue;
}

/// <summary>Shows a picture in colours or in grey.</summary>
public sealed class ImageMaterialBinding : ComponentBinding<Image, Material>
{
    protected override void OnValueChanged(Material newValue) => component.Material = newValue;
}

/// <summary>Fills a bar at once.</summary>
public sealed class ProgressBinding : ComponentBinding<Image, float>
{
    protected override void OnValueChanged(float newValue) => component.FillAmount = newValue;
}

/// <summary>Fills a bar little by little, from the last value to the new one.</summary>
public sealed class ImageFillBinding : ComponentBinding<Image, float>
{
    /// <summary>Seconds that it takes.</summary>
    public float fillAnimationLength = 0.3f;

    private float _fromValue;
    private float _targetValue;
    private float _timeCount;

    protected override void OnValueChanged(float newValue)
    {
        _fromValue = _targetValue;
        _targetValue = Math.Clamp(newValue, 0, 1);
        _timeCount = 0;
    }

    protected override void OnUpdate()
    {
        component.FillAmount = float.Lerp(_fromValue, _targetValue, _timeCount);
        _timeCount = fillAnimationLength > 0 ? MathF.Min(1, _timeCount + (Time.DeltaTime / fillAnimationLength)) : 1;
    }
}

/// <summary>Marks something as free (0), locked (1) or not to be pressed (2).</summary>
public sealed class DisabledItemBinding : ComponentBinding<Image, int>
{
    private const int Locked = 1;
    private const int NotPressable = 2;

    public SceneObject? lockImage;
    public Button? button;

    protected override void OnValueChanged(int newValue)
    {
        component.Color = newValue == Locked ? Color.Black : Color.White;
        lockImage?.SetActive(newValue == Locked);
        button?.IsInteractable = newValue is not (Locked or NotPressable);
    }
}
