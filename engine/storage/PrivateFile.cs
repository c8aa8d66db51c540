using System.Runtime.Versioning;
using System.Security.AccessControl;
using System.Security.Principal;

namespace Nexo;

/// <summary>Creates and opens files that only the current user can read.</summary>
internal static class PrivateFile
{
    private const FileShare AllowedSharing = FileShare.Read | FileShare.Delete;

    /// <summary>Creates an empty file, replacing any existing one.</summary>
    public static FileStream Create(string path)
    {
        File.Delete(path);
        if (OperatingSystem.IsWindows())
        {
            return CreateWithAccessList(path);
        }

        return new FileStream(path, new FileStreamOptions
        {
            Mode = FileMode.CreateNew,
            Access = FileAccess.ReadWrite,
            Share = AllowedSharing,
            BufferSize = 0,
            UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite,
        });
    }

    /// <summary>Opens an existing file for reading and writing. The file can be renamed while it is open.</summary>
    public static FileStream Open(string path) => new(path, FileMode.Open, FileAccess.ReadWrite, AllowedSharing, bufferSize: 0);

    [SupportedOSPlatform("windows")]
    private static FileStream CreateWithAccessList(string path)
    {
        using var user = WindowsIdentity.GetCurrent();
        var access = new FileSecurity();
        access.SetAccessRuleProtection(isProtected: true, preserveInheritance: false);
        access.AddAccessRule(new FileSystemAccessRule(user.User!, FileSystemRights.FullControl, AccessControlType.Allow));

        // A buffer size of 1 turns buffering off. This method does not accept 0.
        return new FileInfo(path).Create(
            FileMode.CreateNew,
            FileSystemRights.Read | FileSystemRights.Write,
            AllowedSharing,
            bufferSize: 1,
            FileOptions.None,
            access);
    }
}
