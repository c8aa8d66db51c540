using System.Runtime;
using System.Security.Cryptography;

namespace Orchado;

/// <summary>
/// Speeds up startup by recording which methods are compiled, so that the next start can compile them earlier. Uses
/// <see cref="ProfileOptimization"/>.
/// </summary>
/// <remarks>
/// A damaged profile could crash the program, so a profile is used only if its checksum matches. The checksum is deleted at each start and
/// written again when the recording is complete.
/// </remarks>
internal static class StartupProfile
{
    private const string FileName = "start.code";

    /// <summary>How long to record which methods are compiled. By then, the farm and its first menus have been shown.</summary>
    private static readonly TimeSpan RecordingTime = TimeSpan.FromSeconds(10);

    /// <summary>
    /// Starts a thread that compiles the methods that the previous run needed at startup. Also starts recording the methods that the
    /// current run needs.
    /// </summary>
    public static void Start(string dataFolder)
    {
        var profileFile = Path.Combine(dataFolder, FileName);
        var checksumFile = Path.Combine(dataFolder, $"{FileName}.seal");
        RunIgnoringFileErrors(() =>
        {
            var isProfileValid = File.Exists(checksumFile) && File.ReadAllBytes(checksumFile).SequenceEqual(ComputeChecksum(profileFile));
            if (!isProfileValid)
            {
                File.Delete(profileFile);
            }

            // If the program crashes before the recording is complete, the next start finds no checksum and discards the profile.
            File.Delete(checksumFile);
            ProfileOptimization.SetProfileRoot(dataFolder);
            ProfileOptimization.StartProfile(FileName);
            _ = EndRecordingLater(profileFile, checksumFile);
        });
    }

    private static async Task EndRecordingLater(string profileFile, string checksumFile)
    {
        await Task.Delay(RecordingTime).ConfigureAwait(false);
        RunIgnoringFileErrors(() => EndRecording(profileFile, checksumFile));
    }

    private static void EndRecording(string profileFile, string checksumFile)
    {
        // Null ends the recording and writes the profile.
        ProfileOptimization.StartProfile(null);
        File.WriteAllBytes(checksumFile, ComputeChecksum(profileFile));
    }

    private static byte[] ComputeChecksum(string path) => SHA256.HashData(File.ReadAllBytes(path));

    private static void RunIgnoringFileErrors(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The profile is optional. Without it, the next start takes slightly longer.
        }
    }
}
