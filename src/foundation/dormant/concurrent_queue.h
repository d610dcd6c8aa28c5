#pragma once

#include <atomic>
#include <utility>

// First in, first out, for any number of threads, without a lock: a linked list that starts with a sentinel.
// Nodes that have left the list are freed at a moment when no thread is inside the queue, so none is read after its end
// and no address comes back while somebody compares it.
template <class T>
class ConcurrentQueue {
public:
    ConcurrentQueue() : _head(new Node{}), _tail(_head.load()) {}
    ConcurrentQueue(const ConcurrentQueue&) = delete;
    ~ConcurrentQueue() {
        Free(_retired);
        for (Node* node = _head; node;) delete std::exchange(node, node->Next.load());
    }

    void Enqueue(T item) {
        Node* const node = new Node{std::move(item)};
        const Visit visit(*this);
        for (bool linked = false; !linked;) {
            Node* tail = _tail;
            Node* next = nullptr;
            linked = tail->Next.compare_exchange_strong(next, node);
            _tail.compare_exchange_strong(tail, linked ? node : next);
        }
    }

    // False, and an empty value, if there is nothing.
    bool TryDequeue(T& item) {
        const Visit visit(*this);
        while (true) {
            Node* head = _head;
            Node* tail = _tail;
            Node* const next = head->Next;
            if (!next) {
                item = T();
                return false;
            }
            if (head == tail) {
                _tail.compare_exchange_strong(tail, next);
            } else if (_head.compare_exchange_strong(head, next)) {
                Retire(head);
                item = std::move(next->Item);
                return true;
            }
        }
    }

private:
    struct Node {
        T Item{};
        std::atomic<Node*> Next = nullptr;
        Node* nextRetired = nullptr;
    };

    class Visit {
    public:
        explicit Visit(ConcurrentQueue& queue) : _queue(queue) { ++queue._visitors; }
        ~Visit() {
            Node* const retired = _queue._visitors == 1 ? _queue._retired.exchange(nullptr) : nullptr;
            if (--_queue._visitors == 0) {
                Free(retired);
            } else {
                for (Node* node = retired; node;) _queue.Retire(std::exchange(node, node->nextRetired));
            }
        }

    private:
        ConcurrentQueue& _queue;
    };

    void Retire(Node* node) {
        Node* first = _retired;
        do {
            node->nextRetired = first;
        } while (!_retired.compare_exchange_weak(first, node));
    }

    static void Free(Node* retired) {
        while (retired) delete std::exchange(retired, retired->nextRetired);
    }

    std::atomic<Node*> _head, _tail, _retired = nullptr;
    std::atomic<int> _visitors = 0;
};
