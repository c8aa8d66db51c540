/*
 * Adds per-line encryption to the plain line reader and writer by passing each line through a
 * RijndaelConverter. Both sides need the same key and initialization vector.
 */
using Vrelworks.Framework.Core.Crypto;

namespace Vrelworks.Framework.Core.File;

/// <summary>Reads a text file in which each line is encrypted separately.</summary>
public class EncryptedLocalReader(string filePath, string key, byte[] iv) : LocalFileReader(filePath)
{
    private readonly RijndaelConverter _converter = new(key, iv);

    /// <summary>
    /// Null from the base class marks the end of the file, whereas a blank line decrypts to an
    /// empty string and does not end a read loop.
    /// </summary>
    public override string? ReadLine() => base.ReadLine() is { } line ? _converter.Decrypt(line) : null;

    public override async Task<string?> ReadLineAsync() =>
        await base.ReadLineAsync().ConfigureAwait(false) is { } line ? _converter.Decrypt(line) : null;

    /// <summary>
    /// Collects the decrypted lines and drops empty ones at the end: "a", "", "" gives "a". Null
    /// means that there was no line at all.
    /// </summary>
    public override string? ReadToEnd()
    {
        var lines = new List<string>();
        while (ReadLine() is { } line)
        {
            lines.Add(line);
        }

        return lines.Count == 0 ? null : string.Join('\n', lines).TrimEnd('\n');
    }
}

/// <summary>Writes a text file in which each line is encrypted separately.</summary>
public class EncryptedLocalWriter(string filePath, string key, byte[] iv) : LocalFileWriter(filePath)
{
    private readonly RijndaelConverter _converter = new(key, iv);

    public override void WriteLine(string? line) => base.WriteLine(_converter.Encrypt(line));

    public override Task WriteLineAsync(string? line) => base.WriteLineAsync(_converter.Encrypt(line));
}
