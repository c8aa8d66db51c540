using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;
using Nexo;

namespace Orchado;

/// <summary>An exclusive lock on a data folder. The system releases it when the process ends, even after a crash.</summary>
internal sealed partial class FolderLock : IDisposable
{
    private readonly FileStream _file;
    private readonly SafeFileHandle? _folder;

    private FolderLock(FileStream file, SafeFileHandle? folder)
    {
        _file = file;
        _folder = folder;
    }

    /// <summary>Locks the folder, or returns null if another process has locked it.</summary>
    public static FolderLock? TryAcquire(string folder)
    {
        var lockPath = Path.Combine(folder, "lock");
        if (Directory.Exists(lockPath))
        {
            throw new UserFacingException(
                $"Orchado has to create the file {lockPath}, but a folder has the same name. Move or rename the folder, then start again.");
        }

        try
        {
            Directory.CreateDirectory(folder);
            var lockFile = new FileStream(lockPath, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, bufferSize: 1);
            if (OperatingSystem.IsWindows())
            {
                return new FolderLock(lockFile, folder: null);
            }

            // On Unix, a locked file can be deleted, and another process could then create and lock a new one. The folder itself is
            // therefore locked as well.
            var folderHandle = UnixFolder.Open(folder);
            var folderLock = new FolderLock(lockFile, folderHandle);
            if (UnixFolder.TryLock(folderHandle))
            {
                return folderLock;
            }

            folderLock.Dispose();
            return null;
        }
        catch (IOException e) when (LockedFile.IsInUse(e))
        {
            return null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new UserFacingException($"Orchado cannot save its data in the folder {folder}: {e.Message}", e);
        }
    }

    public void Dispose()
    {
        _folder?.Dispose();
        _file.Dispose();
    }

    private static partial class UnixFolder
    {
        private const int CloseOnExecLinux = 0x80000;
        private const int CloseOnExecMacOS = 0x1000000;
        private const int ExclusiveLock = 2;
        private const int NonBlocking = 4;

        /// <summary>Opens the folder with a handle that child processes do not inherit.</summary>
        public static SafeFileHandle Open(string path) => Open(path, OperatingSystem.IsMacOS() ? CloseOnExecMacOS : CloseOnExecLinux);

        /// <summary>
        /// Locks the folder. Returns false if another process has locked it, but true if the file system cannot lock folders.
        /// </summary>
        public static bool TryLock(SafeFileHandle folder)
        {
            if (folder.IsInvalid || LockFile(folder, ExclusiveLock | NonBlocking) == 0)
            {
                return true;
            }

            return !LockedFile.IsInUse(Marshal.GetLastPInvokeError());
        }

        [LibraryImport("libc", EntryPoint = "open", StringMarshalling = StringMarshalling.Utf8)]
        private static partial SafeFileHandle Open(string path, int flags);

        [LibraryImport("libc", EntryPoint = "flock", SetLastError = true)]
        private static partial int LockFile(SafeFileHandle folder, int operation);
    }
}
