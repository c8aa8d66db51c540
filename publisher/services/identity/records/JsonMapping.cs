using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Describes how a class is converted to and from JSON.</summary>
/// <remarks>
/// Members are written in the order in which they are added here, and can be read in any order. Members that are missing, null or unknown
/// are ignored. A value of the wrong type causes a <see cref="ParseException"/>.
/// </remarks>
/// <param name="objectName">The name of the JSON object in log messages about unknown members, or null to log no such messages.</param>
/// <param name="isWrittenByProgramOnly">Whether only this program writes the JSON object. If so, unknown members cause a warning.</param>
internal sealed class JsonMapping<T>(string? objectName = null, bool isWrittenByProgramOnly = false)
    where T : class, new()
{
    private readonly List<(string Key, Action<T, JsonReader> Read, Action<T, JsonFragment> Write)> _members = [];

    /// <summary>Reads an object. Returns null if the reader or the JSON value is null.</summary>
    public T? Read(JsonReader? reader)
    {
        if (reader?.ReadObjectStart() != true)
        {
            return null;
        }

        var record = new T();
        while (reader.ReadKey()?.ToString() is { } key)
        {
            if (_members.Find(member => member.Key == key).Read is { } readMember)
            {
                readMember(record, reader);
            }
            else
            {
                SkipUnknown(reader, key);
            }
        }

        return record;
    }

    /// <summary>Reads an object from JSON text. Returns null if the text is null or empty.</summary>
    public T? Read(string? text) => string.IsNullOrEmpty(text) ? null : Read(new JsonReader(text));

    public JsonFragment Write(T record)
    {
        var json = new JsonFragment();
        json.ObjectBegin();
        foreach (var (_, _, writeMember) in _members)
        {
            writeMember(record, json);
        }

        json.ObjectEnd();
        return json;
    }

    /// <summary>Maps a JSON member, using custom functions. The member is not written if <paramref name="get"/> returns null.</summary>
    public JsonMapping<T> Custom(string key, Func<T, JsonFragment?> get, Action<T, JsonReader> read) => Add(key, read, (record, json) =>
    {
        if (get(record) is { } memberJson)
        {
            json.Put(key, memberJson);
        }
    });

    public JsonMapping<T> Text(string key, Func<T, string?> get, Action<T, string> set) =>
        Add(key, CreateTextMemberReader(set), (record, json) => json.Put(key, get(record)));

    /// <summary>Maps a JSON member to a string. The member is not written if the string is null.</summary>
    public JsonMapping<T> OptionalText(string key, Func<T, string?> get, Action<T, string> set) => Add(
        key,
        CreateTextMemberReader(set),
        (record, json) =>
        {
            if (get(record) is { } text)
            {
                json.Put(key, text);
            }
        });

    /// <summary>Maps a JSON member to a string that is read but never written.</summary>
    public JsonMapping<T> ReadOnlyText(string key, Action<T, string> set) => Add(key, CreateTextMemberReader(set), static (_, _) => { });

    public JsonMapping<T> Flag(string key, Func<T, bool> get, Action<T, bool> set) =>
        Add(key, CreateFlagMemberReader(set), (record, json) => json.Put(key, get(record)));

    /// <summary>Maps a JSON member to a flag that is read but never written.</summary>
    public JsonMapping<T> ReadOnlyFlag(string key, Action<T, bool> set) => Add(key, CreateFlagMemberReader(set), static (_, _) => { });

    public JsonMapping<T> Number(string key, Func<T, int> get, Action<T, int> set) => Add(
        key,
        (record, reader) =>
        {
            if (reader.ReadInt() is { } number)
            {
                set(record, number);
            }
        },
        (record, json) => json.Put(key, get(record)));

    public JsonMapping<T> LongNumber(string key, Func<T, long> get, Action<T, long> set) => Add(
        key,
        (record, reader) =>
        {
            if (reader.ReadLong() is { } number)
            {
                set(record, number);
            }
        },
        (record, json) => json.Put(key, get(record)));

    /// <summary>Maps a JSON member to an integer that is written as a string. Strings that are not numbers are ignored.</summary>
    public JsonMapping<T> Id(string key, Func<T, long> get, Action<T, long> set) => Text(
        key,
        record => StringUtil.ToStringInvariant(get(record)),
        (record, text) =>
        {
            if (StringUtil.TryParseInvariant(text, out long id))
            {
                set(record, id);
            }
        });

    /// <summary>Maps a JSON member to a time. In JSON, the time is a string that contains the Unix time in seconds.</summary>
    public JsonMapping<T> Time(string key, Func<T, DateTime> get, Action<T, DateTime> set) => Id(
        key, record => ToSeconds(get(record)), (record, seconds) => set(record, TimeUtil.TimestampToDateTime(seconds)));

    /// <summary>Maps a JSON member to a set of login methods. Unknown methods are ignored.</summary>
    public JsonMapping<T> LoginMethods(
        string key, Func<T, IReadOnlySet<AuthenticationMethod>?> get, Action<T, IReadOnlySet<AuthenticationMethod>> set) => Add(
            key,
            (record, reader) =>
            {
                if (JsonReaderUtils.ParseList(reader, static element => element.ReadString()?.ToString()) is { } names)
                {
                    set(record, ParseLoginMethods(names));
                }
            },
            (record, json) =>
            {
                json.ObjectKey(key);
                json.ArrayBegin();
                foreach (var method in get(record) ?? new HashSet<AuthenticationMethod>())
                {
                    json.Write(method.ToServiceString());
                }

                json.ArrayEnd();
            });

    /// <summary>
    /// Converts a time to seconds. The default value of <see cref="DateTime"/> has no time zone, and is treated as UTC instead of local
    /// time.
    /// </summary>
    private static long ToSeconds(DateTime time) =>
        TimeUtil.DateTimeToTimestamp(time == default ? DateTime.SpecifyKind(time, DateTimeKind.Utc) : time);

    private static Action<T, JsonReader> CreateTextMemberReader(Action<T, string> set) => (record, reader) =>
    {
        if (reader.ReadString() is { } text)
        {
            set(record, text.ToString());
        }
    };

    private static Action<T, JsonReader> CreateFlagMemberReader(Action<T, bool> set) => (record, reader) =>
    {
        if (reader.ReadBool() is { } flag)
        {
            set(record, flag);
        }
    };

    private JsonMapping<T> Add(string key, Action<T, JsonReader> read, Action<T, JsonFragment> write)
    {
        _members.Add((key, read, write));
        return this;
    }

    private HashSet<AuthenticationMethod> ParseLoginMethods(List<string?> methodNames)
    {
        var methods = new HashSet<AuthenticationMethod>();
        foreach (var methodName in methodNames)
        {
            if (methodName != null && IdentityServiceUtils.LoginTypes.TryGetValue(methodName, out var method))
            {
                methods.Add(method);
            }
            else
            {
                Log<IdentityService>.Warn($"Unknown AuthenticationContext '{{0}}' in parsing {objectName}", methodName);
            }
        }

        return methods;
    }

    private void SkipUnknown(JsonReader reader, string key)
    {
        if (objectName == null)
        {
            reader.IgnoreObject();
        }
        else
        {
            IdentityServiceUtils.SkipUnknownMember(reader, key, objectName, isWrittenByProgramOnly);
        }
    }
}
