using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Identity;

/// <summary>
/// How a record stands in JSON: its members in the order in which they are written. They are read in any order, may be missing, and a null
/// changes nothing. What is unknown is skipped; a value of another type throws a <see cref="ParseException"/>.
/// </summary>
/// <param name="name">Names the record when an unknown member is logged; without it none is.</param>
/// <param name="isClosed">Whether nobody but this program writes the record, so that an unknown member is odd.</param>
internal sealed class RecordForm<T>(string? name = null, bool isClosed = false)
    where T : class, new()
{
    private readonly List<(string Key, Action<T, JsonReader> Read, Action<T, JsonFragment> Write)> _members = [];

    /// <summary>None for null.</summary>
    public T? Read(JsonReader? reader)
    {
        if (reader?.ReadObjectStart() != true)
        {
            return null;
        }

        var record = new T();
        while (reader.ReadKey()?.ToString() is { } key)
        {
            if (_members.Find(member => member.Key == key).Read is { } read)
            {
                read(record, reader);
            }
            else
            {
                Skip(reader, key);
            }
        }

        return record;
    }

    /// <summary>None for an empty text.</summary>
    public T? Read(string? text) => string.IsNullOrEmpty(text) ? null : Read(new JsonReader(text));

    public JsonFragment Write(T record)
    {
        var json = new JsonFragment();
        json.ObjectBegin();
        foreach (var (_, _, write) in _members)
        {
            write(record, json);
        }

        json.ObjectEnd();
        return json;
    }

    /// <summary>A member that the record reads and writes itself; it is left out where there is nothing to write.</summary>
    public RecordForm<T> Part(string key, Func<T, JsonFragment?> get, Action<T, JsonReader> read) => Add(key, read, (record, json) =>
    {
        if (get(record) is { } part)
        {
            json.Put(key, part);
        }
    });

    public RecordForm<T> Text(string key, Func<T, string?> get, Action<T, string> set) =>
        Add(key, ReadText(set), (record, json) => json.Put(key, get(record)));

    /// <summary>A text that is left out, and not null, when there is none.</summary>
    public RecordForm<T> OptionalText(string key, Func<T, string?> get, Action<T, string> set) => Add(key, ReadText(set), (record, json) =>
    {
        if (get(record) is { } text)
        {
            json.Put(key, text);
        }
    });

    /// <summary>A text that is read but never written.</summary>
    public RecordForm<T> ReadOnlyText(string key, Action<T, string> set) => Add(key, ReadText(set), static (_, _) => { });

    public RecordForm<T> Flag(string key, Func<T, bool> get, Action<T, bool> set) =>
        Add(key, ReadFlag(set), (record, json) => json.Put(key, get(record)));

    /// <summary>A flag that is read but never written.</summary>
    public RecordForm<T> ReadOnlyFlag(string key, Action<T, bool> set) => Add(key, ReadFlag(set), static (_, _) => { });

    public RecordForm<T> Number(string key, Func<T, int> get, Action<T, int> set) => Add(
        key,
        (record, reader) =>
        {
            if (reader.ReadInt() is { } number)
            {
                set(record, number);
            }
        },
        (record, json) => json.Put(key, get(record)));

    public RecordForm<T> LongNumber(string key, Func<T, long> get, Action<T, long> set) => Add(
        key,
        (record, reader) =>
        {
            if (reader.ReadLong() is { } number)
            {
                set(record, number);
            }
        },
        (record, json) => json.Put(key, get(record)));

    /// <summary>A whole number that travels as a text; one that is none changes nothing.</summary>
    public RecordForm<T> Id(string key, Func<T, long> get, Action<T, long> set) => Text(
        key,
        record => StringUtil.ToStringInvariant(get(record)),
        (record, text) =>
        {
            if (StringUtil.TryParseInvariant(text, out long id))
            {
                set(record, id);
            }
        });

    /// <summary>A moment in whole seconds.</summary>
    public RecordForm<T> Time(string key, Func<T, DateTime> get, Action<T, DateTime> set) => Id(
        key, record => ToSeconds(get(record)), (record, seconds) => set(record, TimeUtil.TimestampToDateTime(seconds)));

    /// <summary>A set of login methods; unknown ones are left out.</summary>
    public RecordForm<T> Methods(
        string key, Func<T, IReadOnlySet<AuthenticationMethod>?> get, Action<T, IReadOnlySet<AuthenticationMethod>> set) => Add(
            key,
            (record, reader) =>
            {
                if (JsonReaderUtils.ParseList(reader, static element => element.ReadString()?.ToString()) is { } names)
                {
                    set(record, ReadMethods(names));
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

    /// <summary>A time that was never set has no zone, and would count as a local one.</summary>
    private static long ToSeconds(DateTime time) =>
        TimeUtil.DateTimeToTimestamp(time == default ? DateTime.SpecifyKind(time, DateTimeKind.Utc) : time);

    private static Action<T, JsonReader> ReadText(Action<T, string> set) => (record, reader) =>
    {
        if (reader.ReadString() is { } text)
        {
            set(record, text.ToString());
        }
    };

    private static Action<T, JsonReader> ReadFlag(Action<T, bool> set) => (record, reader) =>
    {
        if (reader.ReadBool() is { } flag)
        {
            set(record, flag);
        }
    };

    private RecordForm<T> Add(string key, Action<T, JsonReader> read, Action<T, JsonFragment> write)
    {
        _members.Add((key, read, write));
        return this;
    }

    private HashSet<AuthenticationMethod> ReadMethods(List<string?> names)
    {
        var methods = new HashSet<AuthenticationMethod>();
        foreach (var method in names)
        {
            if (method != null && IdentityServiceUtils.LoginTypes.TryGetValue(method, out var known))
            {
                methods.Add(known);
            }
            else
            {
                Log<IdentityService>.Warn($"Unknown AuthenticationContext '{{0}}' in parsing {name}", method);
            }
        }

        return methods;
    }

    private void Skip(JsonReader reader, string key)
    {
        if (name == null)
        {
            reader.IgnoreObject();
        }
        else
        {
            IdentityServiceUtils.SkipUnknown(reader, key, name, isClosed);
        }
    }
}
