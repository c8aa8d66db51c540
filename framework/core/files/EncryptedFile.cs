using System.Text;
using Nexo;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Providers;
using Vrelworks.Framework.Logging;
using Disk = System.IO.File;

namespace Vrelworks.Framework.Core.File;

/// <summary>
/// An encrypted text file in the data folder, with its signature in a second file. Damaged, modified or incomplete files are read as null.
/// </summary>
public class EncryptedFile
{
    private readonly string _filePath;
    private readonly string _fileSignaturePath;
    private readonly string _fileSalt;
    private readonly Logger _logger = Logger.Factory.Create<EncryptedFile>();

    private readonly string? _customKey;
    private readonly byte[]? _customIV;

    /// <param name="fileName">The name of the file in the data folder.</param>
    /// <param name="signatureFileName">The name of the signature file. By default, the file name with ".signature" appended.</param>
    /// <param name="salt">The salt of the signature. By default, a hash of the file name.</param>
    /// <param name="key">The key as hexadecimal digits. By default, the shared key of all encrypted files.</param>
    /// <param name="iv">The initialization vector that belongs to the key.</param>
    public EncryptedFile(string fileName, string signatureFileName = "", string salt = "", string? key = null, byte[]? iv = null)
    {
        _customKey = key;
        _customIV = iv;
        _filePath = $"{PathProvider.persistentDataPath}/{fileName}";
        var hasSignatureName = signatureFileName.Length > 0;
        _fileSignaturePath = $"{PathProvider.persistentDataPath}/{(hasSignatureName ? signatureFileName : fileName + ".signature")}";
        _fileSalt = salt.Length == 0 ? MD5Tool.CalculateMD5Hash(fileName) : salt;
    }

    private string EncryptionKey => _customKey ?? Secrets.Get("encrypted-file-key");

    private byte[] EncryptionIV => _customIV ?? Convert.FromHexString(Secrets.Get("encrypted-file-iv"));

    private string TemporaryFilePath => _filePath + ".tmp";

    private string TemporarySignaturePath => _fileSignaturePath + ".tmp";

    public bool IsExists() => Disk.Exists(_filePath);

    public void Delete()
    {
        string[] files = [_filePath, _fileSignaturePath, TemporarySignaturePath, TemporaryFilePath];
        foreach (var file in files.Where(Disk.Exists))
        {
            Disk.Delete(file);
        }
    }

    public string? ReadAllText()
    {
        var text = ReadVerifiedText();
        if (text == null)
        {
            _logger.Info($"Loading encrypted file {_filePath} failed.");
        }

        return text;
    }

    /// <summary>
    /// Reads text that must not be lost. Throws if the file is inaccessible, so that it is not mistaken for a damaged file.
    /// </summary>
    /// <exception cref="IOException">Another program is using the file, or the user may not read it.</exception>
    public string? ReadOrThrowIfInaccessible()
    {
        // No other program can lock the files while they are open here.
        using var dataLock = OpenToPreventLocking(_filePath);
        using var signatureLock = OpenToPreventLocking(_fileSignaturePath);
        return ReadAllText();
    }

    /// <returns>Whether the text has been written to disk.</returns>
    public bool WriteAllText(string? text)
    {
        text ??= "";
        try
        {
            CompleteInterruptedWrite();
            WriteEncryptedFile(TemporaryFilePath, text);
            WriteEncryptedFile(TemporarySignaturePath, CreateSignature(text));

            // Replace flushes each file before moving it, but the signature must already be on disk when the text is moved.
            FileSystem.FlushToDisk(TemporarySignaturePath);

            // Each path always refers to a complete file. Between the two moves, the new signature is found at its temporary path.
            FileSystem.Replace(TemporaryFilePath, _filePath);
            FileSystem.Replace(TemporarySignaturePath, _fileSignaturePath);
            return true;
        }
        catch (Exception e)
        {
            _logger.Fatal($"Error writing to encrypted file '{_filePath}'", e);
            DeleteTemporaryFiles();
            return false;
        }
    }

    /// <summary>Copies the text and its signature to their temporary paths. The text is never restored from its copy.</summary>
    internal void CopyToTemporaryFiles()
    {
        try
        {
            // In this order, an interrupted copy is not mistaken for an interrupted write.
            Disk.Copy(_filePath, TemporaryFilePath, overwrite: true);
            Disk.Copy(_fileSignaturePath, TemporarySignaturePath, overwrite: true);
        }
        catch (Exception e)
        {
            _logger.Warn($"The encrypted file '{_filePath}' could not be copied.", e);
        }
    }

    /// <summary>
    /// Opens a file, so that no other program can lock it until the stream is closed. Returns null if the file does not exist or the disk
    /// is damaged.
    /// </summary>
    /// <exception cref="IOException">Another program has locked the file, or the user may not read it.</exception>
    private static FileStream? OpenToPreventLocking(string path)
    {
        try
        {
            return Disk.Exists(path) ? AtomicFile.Open(path) : null;
        }
        catch (UnauthorizedAccessException e)
        {
            throw new IOException(e.Message, e);
        }
        catch (Exception e) when (!LockedFile.IsInUse(e))
        {
            // Reading the file will fail for the same reason, and the caller handles that.
            return null;
        }
    }

    private void WriteEncryptedFile(string path, string text)
    {
        using var writer = new EncryptedLocalWriter(path, EncryptionKey, EncryptionIV);
        writer.WriteLine(text);
    }

    private EncryptedLocalReader OpenReader(string path) => new(path, EncryptionKey, EncryptionIV);

    /// <summary>
    /// Returns the new signature if the last write was interrupted after the text was replaced but before its signature was. Otherwise
    /// returns null.
    /// </summary>
    private string? ReadPendingSignature()
    {
        if (Disk.Exists(TemporaryFilePath))
        {
            return null;
        }

        using var reader = OpenReader(TemporarySignaturePath);
        return reader.ReadLine();
    }

    private string? ReadVerifiedText()
    {
        try
        {
            // If the last write was interrupted, the signature may still be at its temporary path.
            var isSignatureMissing = !Disk.Exists(_fileSignaturePath) && Disk.Exists(TemporarySignaturePath);
            var signaturePath = isSignatureMissing ? TemporarySignaturePath : _fileSignaturePath;
            using var textReader = OpenReader(_filePath);
            using var signatureReader = OpenReader(signaturePath);
            if (!textReader.IsAvailable || !signatureReader.IsAvailable)
            {
                _logger.Warn("Encrypted file cannot be opened: " + _filePath);
                return null;
            }

            var lines = new StringBuilder();
            while (textReader.ReadLine() is { } line)
            {
                lines.Append(line);
            }

            var text = lines.ToString();
            var expectedSignature = CreateSignature(text);
            if (signatureReader.ReadLine() != expectedSignature && ReadPendingSignature() != expectedSignature)
            {
                return null;
            }

            _logger.Info($"Successfully restored encrypted file '{_filePath}'.");
            return text;
        }
        catch (Exception e)
        {
            _logger.Error($"Error reading encrypted '{_filePath}' file.", e);
            return null;
        }
    }

    /// <summary>
    /// Completes a write that was interrupted after the text was replaced but before its signature was. Must run before the next write,
    /// which would overwrite the pending signature.
    /// </summary>
    private void CompleteInterruptedWrite()
    {
        if (Disk.Exists(TemporarySignaturePath) && !Disk.Exists(TemporaryFilePath))
        {
            FileSystem.Replace(TemporarySignaturePath, _fileSignaturePath);
        }
    }

    private string CreateSignature(string text) => MD5Tool.CalculateMD5Hash(_fileSalt + text + _fileSalt);

    private void DeleteTemporaryFiles()
    {
        try
        {
            // If the temporary text no longer exists, it has already replaced the file. The temporary signature then belongs to the new
            // text and must be kept.
            if (Disk.Exists(TemporaryFilePath))
            {
                Disk.Delete(TemporarySignaturePath);
                Disk.Delete(TemporaryFilePath);
            }
        }
        catch (Exception e)
        {
            _logger.Error($"Error writing to encrypted file '{_filePath}'", e);
        }
    }
}
