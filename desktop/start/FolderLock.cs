using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;
using Nexo;

namespace Orchado;

/// <summary>The right to use a data folder. One process has it; the system takes it back when that process ends, however it ends.</summary>
internal sealed partial class FolderLock : IDisposable
{
    private readonly FileStream _file;
    private readonly SafeFileHandle? _folder;

    private FolderLock(FileStream file, SafeFileHandle? folder) => (_file, _folder) = (file, folder);

    /// <summary>The lock, or none when another process has it.</summary>
    public static FolderLock? Take(string folder)
    {
        var path = Path.Combine(folder, "lock");
        if (Directory.Exists(path))
        {
            throw new PlainException($"Orchado needs a file of its own at {path}, but there is a folder. Move it away, then start again.");
        }

        try
        {
            Directory.CreateDirectory(folder);
            var file = new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, 1);
            if (OperatingSystem.IsWindows())
            {
                return new FolderLock(file, null);
            }

            // Here a locked file can be removed, and the next process would lock a new one. The folder itself stays.
            var locked = new FolderLock(file, UnixFolder.Open(folder));
            if (UnixFolder.TryLock(locked._folder!))
            {
                return locked;
            }

            locked.Dispose();
            return null;
        }
        catch (IOException e) when (BusyFile.IsInUse(e))
        {
            return null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new PlainException($"Orchado cannot keep its data in the folder {folder}: {e.Message}", e);
        }
    }

    public void Dispose()
    {
        _folder?.Dispose();
        _file.Dispose();
    }

    private static partial class UnixFolder
    {
        private const int ExclusiveWithoutWaiting = 2 | 4;

        /// <summary>A folder that programs started from here do not hold open.</summary>
        public static SafeFileHandle Open(string path) => Open(path, OperatingSystem.IsMacOS() ? 0x1000000 : 0x80000);

        /// <summary>False when another process has the lock. A file system that locks no folders is no hindrance.</summary>
        public static bool TryLock(SafeFileHandle folder) =>
            folder.IsInvalid || Lock(folder, ExclusiveWithoutWaiting) == 0 || !BusyFile.IsInUse(Marshal.GetLastPInvokeError());

        [LibraryImport("libc", EntryPoint = "open", StringMarshalling = StringMarshalling.Utf8)]
        private static partial SafeFileHandle Open(string path, int mode);

        [LibraryImport("libc", EntryPoint = "flock", SetLastError = true)]
        private static partial int Lock(SafeFileHandle folder, int operation);
    }
}
