using System.Text;
using System.Text.RegularExpressions;
using Vrelworks.Framework.Core.File;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Caching;

/// <summary>Reads and writes one cache file. Instances with the same name and options use the same file.</summary>
public partial class CacheFile
{
    private static readonly Logger Logger = Logger.Factory.Create<CacheFile>();
    private readonly CacheOptions _cacheOptions;
    private readonly IFileSystem _fileSystem = Cache.GetDefaultFileSystem();
    private readonly string _cachePath;

    public CacheFile(string name, CacheOptions cacheOptions)
    {
        if (string.IsNullOrWhiteSpace(name))
        {
            throw new ArgumentException("A cache file needs a name.", nameof(name));
        }

        if (name.EndsWith(CacheConsts.PermanentCacheSuffix, StringComparison.Ordinal))
        {
            throw new ArgumentException("File name cannot have reserved keyword at the end of the name", nameof(name));
        }

        Name = name;
        _cacheOptions = cacheOptions;
        var suffix = cacheOptions.HasFlag(CacheOptions.Permanent) ? CacheConsts.PermanentCacheSuffix : "";
        var validName = InvalidFileNameCharacters().Replace(name, "_");
        _cachePath = Path.Combine(Cache.GetCacheDirectoryPath(), CacheConsts.FileNamePrefix + validName + suffix);
        Cache.Initialize();
        Logger.Debug($"File Cache initialized with '{name}' in path: '{_cachePath}', Atomic={IsAtomic}, Permanent={suffix.Length > 0}");
    }

    public string Name { get; }

    private bool IsAtomic => _cacheOptions.HasFlag(CacheOptions.AtomicSave);

    public bool Exists() => _fileSystem.ExistsAsFile(_cachePath);

    public string? ReadAllText() => _fileSystem.ReadAllText(_cachePath);

    public List<string>? ReadAllLines() => _fileSystem.ReadAllLines(_cachePath);

    public byte[]? ReadAllBytes() => _fileSystem.ReadAllBytes(_cachePath);

    public IEnumerable<string>? ReadLines(Encoding? encoding = null) => _fileSystem.ReadLines(_cachePath, encoding);

    public Task<string?> ReadAllTextAsync() => _fileSystem.ReadAllTextAsync(_cachePath);

    public Task<List<string>?> ReadAllLinesAsync() => _fileSystem.ReadAllLinesAsync(_cachePath);

    public Task<byte[]?> ReadAllBytesAsync() => _fileSystem.ReadAllBytesAsync(_cachePath);

    public Stream? CreateReadStream() => _fileSystem.CreateReadStream(_cachePath);

    public Stream CreateWriteStream() => _fileSystem.CreateWriteStream(_cachePath);

    public void WriteAllText(string? text) => _fileSystem.WriteAllText(_cachePath, text, IsAtomic);

    public void WriteAllLines(List<string> lines) => _fileSystem.WriteAllLines(_cachePath, lines, IsAtomic);

    public void WriteAllBytes(byte[] bytes) => _fileSystem.WriteAllBytes(_cachePath, bytes, IsAtomic);

    public Task WriteAllTextAsync(string? text) => _fileSystem.WriteAllTextAsync(_cachePath, text, IsAtomic);

    public Task WriteAllLinesAsync(List<string> lines) => _fileSystem.WriteAllLinesAsync(_cachePath, lines, IsAtomic);

    public Task WriteAllBytesAsync(byte[] bytes) => _fileSystem.WriteAllBytesAsync(_cachePath, bytes, IsAtomic);

    public void Delete() => _fileSystem.DeleteFile(_cachePath);

    /// <summary>Returns the stored value, or the default value if the file is missing or invalid.</summary>
    public T? ReadJson<T>() => TryDeserialize<T>(ReadAllText(), out var value) ? value : default;

    public async Task<T?> ReadJsonAsync<T>()
    {
        var text = await ReadAllTextAsync().ConfigureAwait(false);
        return TryDeserialize<T>(text, out var value) ? value : default;
    }

    /// <summary>Stores a value. If the value cannot be serialized, the file stays unchanged.</summary>
    public void WriteJson<T>(T value)
    {
        if (TrySerialize(value, out var text))
        {
            WriteAllText(text);
        }
    }

    public Task WriteJsonAsync<T>(T value) => TrySerialize(value, out var text) ? WriteAllTextAsync(text) : Task.CompletedTask;

    [GeneratedRegex(CacheConsts.FileNameNotAllowedCharsPattern)]
    private static partial Regex InvalidFileNameCharacters();

    private bool TryDeserialize<T>(string? text, out T? value)
    {
        value = default;
        if (string.IsNullOrEmpty(text))
        {
            return false;
        }

        try
        {
            value = Nexo.RecordJson.Read<T>(text);
            return true;
        }
        catch (Nexo.JsonFormatException e)
        {
            Logger.Error($"Deserialization of Json has failed for cache: '{Name}', Message: {e.Message}");
            return false;
        }
    }

    private bool TrySerialize<T>(T value, out string? text)
    {
        text = null;
        try
        {
            text = Nexo.RecordJson.Write(value);
            return true;
        }
        catch (Exception e)
        {
            Logger.Error($"Serialization of Object has failed for cache: '{Name}', Message: {e.Message}", e);
            return false;
        }
    }
}
