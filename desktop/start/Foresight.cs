using System.Runtime;
using System.Security.Cryptography;

namespace Orchado;

/// <summary>
/// Remembers which code a start has needed, so that at the next one another thread makes it ready while the main thread is busy. A damaged
/// memory could end the program; so it is used only with its seal, and each start breaks the seal first and sets a new one.
/// </summary>
internal static class Foresight
{
    private const string Name = "start.code";

    /// <summary>So long after the start the farm is there, and its first menus.</summary>
    private static readonly TimeSpan Beginning = TimeSpan.FromSeconds(10);

    public static void Begin(string dataFolder)
    {
        var (memory, seal) = (Path.Combine(dataFolder, Name), Path.Combine(dataFolder, $"{Name}.seal"));
        Try(() =>
        {
            if (!File.Exists(seal) || !File.ReadAllBytes(seal).SequenceEqual(SealOf(memory)))
            {
                File.Delete(memory);
            }

            File.Delete(seal);
            ProfileOptimization.SetProfileRoot(dataFolder);
            ProfileOptimization.StartProfile(Name);
            _ = Task.Delay(Beginning).ContinueWith(_ => Try(() => End(memory, seal)), TaskScheduler.Default);
        });
    }

    private static void End(string memory, string seal)
    {
        ProfileOptimization.StartProfile(null);
        File.WriteAllBytes(seal, SealOf(memory));
    }

    private static byte[] SealOf(string memory) => SHA256.HashData(File.ReadAllBytes(memory));

    private static void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Without it a start only takes a moment longer.
        }
    }
}
