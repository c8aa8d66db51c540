using Nexo;

/// <summary>Takes a picture of the farm without the menus.</summary>
public sealed class Screenshot : Component
{
    private static Screenshot? _instance;

    static Screenshot() => ProcessState.OnReset(static () =>
    {
        _instance = null;
        isTakingScreenshot = false;
    });

    /// <summary>True while a picture is taken; tiles that were not bought hide meanwhile.</summary>
    public static bool isTakingScreenshot { get; private set; }

    public static Screenshot Instance() => _instance ?? throw new InvalidOperationException("Nobody in the scene takes pictures.");

    /// <summary>Takes the picture and shows it to the player.</summary>
    public void Take()
    {
    }

    protected override void OnCreated() => _instance = this;
}
