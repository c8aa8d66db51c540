using Nexo;

namespace Kit;

/// <summary>Plays the sounds of dialogs and controls, even in an overlay while the farm is paused.</summary>
public static class Sounds
{
    private const string PlayerName = "UI sounds";
    private static readonly Dictionary<string, AudioClip?> Clips = [];

    static Sounds() => StaticState.OnReset(static () =>
    {
        Clips.Clear();
        AreMuted = static () => false;
    });

    /// <summary>
    /// Called to find out whether the player has turned off sound effects. Set by the game after its settings have been loaded.
    /// </summary>
    public static Func<bool> AreMuted { get; set; } = static () => false;

    /// <summary>Plays a sound effect.</summary>
    /// <param name="effect">The name of the sound effect, such as "uiwindowopen".</param>
    public static void Play(string effect)
    {
        if (!Clips.TryGetValue(effect, out var clip))
        {
            clip = Resources.LoadSound($"sound/effects/{effect}-1");
            Clips[effect] = clip;
        }

        if (clip == null || AreMuted())
        {
            return;
        }

        var audioObject = SceneObject.Find(PlayerName) ?? SceneObject.Create(PlayerName);
        audioObject.GetOrAdd<AudioSource>().PlayOnce(clip);
    }
}
