using Nexo;

namespace Kit;

/// <summary>The sounds of windows and controls. They come from whatever runs now, also from what covers the paused farm.</summary>
public static class Sounds
{
    private const string Player = "sounds of the house";
    private static readonly Dictionary<string, AudioClip?> Clips = [];

    static Sounds() => ProcessState.OnReset(static () =>
    {
        Clips.Clear();
        AreMuted = static () => false;
    });

    /// <summary>Whether the player wants to hear no effects; the game answers it as soon as it knows.</summary>
    public static Func<bool> AreMuted { get; set; } = static () => false;

    /// <param name="effect">Its name among the sound effects, such as "uiwindowopen".</param>
    public static void Play(string effect)
    {
        if (!Clips.TryGetValue(effect, out var clip))
        {
            clip = Clips[effect] = Resources.Sound($"sound/effects/{effect}-1");
        }

        if (clip != null && !AreMuted())
        {
            var player = SceneObject.Find(Player) ?? SceneObject.Create(Player);
            player.GetOrAdd<AudioSource>().PlayOnce(clip);
        }
    }
}
