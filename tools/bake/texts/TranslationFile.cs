namespace Bake;

/// <summary>
/// The texts in one language, as written by translators. Each line has the form "key = text", and comment lines start with "#".
/// </summary>
internal sealed class TranslationFile
{
    private readonly string _path;
    private readonly Dictionary<string, int> _lineNumbers = [];
    private readonly OrderedDictionary<string, string> _texts = [];

    private TranslationFile(string path) => _path = path;

    public IReadOnlyDictionary<string, string> Texts => _texts;

    public static TranslationFile Read(string path)
    {
        var file = new TranslationFile(path);
        var lineNumber = 0;
        foreach (var line in File.ReadLines(path))
        {
            lineNumber++;
            if (line.Length > 0 && line[0] != '#')
            {
                file.ReadLine(line, lineNumber);
            }
        }

        return file;
    }

    /// <summary>Throws an exception if one of the given keys is missing in the file, or if the file contains other keys.</summary>
    public void RequireKeys(IReadOnlyCollection<string> keys)
    {
        var missingKey = keys.Except(_texts.Keys).FirstOrDefault();
        if (missingKey != null)
        {
            throw new AssetException(_path, $"'{missingKey}' is missing");
        }

        var unknownKey = _texts.Keys.Except(keys).FirstOrDefault();
        if (unknownKey != null)
        {
            throw new AssetException(_path, $"'{unknownKey}' does not exist in the original language", _lineNumbers[unknownKey]);
        }
    }

    private void ReadLine(string line, int lineNumber)
    {
        if (line.Split('=', 2, StringSplitOptions.TrimEntries) is not [{ Length: > 0 } key, { Length: > 0 } text])
        {
            throw new AssetException(_path, "write each line as 'key = text'", lineNumber);
        }

        if (!_texts.TryAdd(key, text))
        {
            throw new AssetException(_path, $"'{key}' is defined twice", lineNumber);
        }

        _lineNumbers[key] = lineNumber;
    }
}
